/** How far a transport is. The numbers travel in the transport's own events. */
export const NetStatus = { CLOSED: 0, CONNECTED: 1, CONNECTING: 2, CLOSING: 3 } as const;
export type NetStatus = (typeof NetStatus)[keyof typeof NetStatus];

/** The roads to a home: the cloud's broker, the gateway's plain link, its link with a certificate. */
export const TRANSPORT_MODELS = ['mqtt', 'ws', 'wss'] as const;
export type TransportModel = (typeof TRANSPORT_MODELS)[number];

/** "none" while there is no transport. */
export type NetModel = TransportModel | 'none';

/** Why no road opens; empty while one is open, or has not been missed for long. */
export type RoadTrouble = '' | 'no_road' | 'clock';
