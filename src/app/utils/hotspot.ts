/** How the name of a gateway's hotspot begins, and that of a lock's. */
export const SSID_HEAD = 'Corvant_';
export const isHotspot = (ssid: string): boolean => ssid.startsWith(SSID_HEAD);

/** The open hotspot of a lock that waits to be set up. */
export const DIALOG_WIFI_SSID = 'Corvant_Lock';
export const isGatewayHotspot = (ssid: string): boolean =>
  isHotspot(ssid) && ssid !== DIALOG_WIFI_SSID;
