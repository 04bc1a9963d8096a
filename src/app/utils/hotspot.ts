/** How the name of a gateway's hotspot begins. */
export const SSID_HEAD = 'Corvant_';
export const isHotspot = (ssid: string): boolean => ssid.startsWith(SSID_HEAD);
