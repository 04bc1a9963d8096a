import { CmdGatewayEvent } from '../../event/cmd-events';
import { CmdBody } from '../../model/cmd-body';

/** Commands to the gateway itself: its network, its clock, its life. */

/** Its reply tells the serial number and the one-time number that bind it to a home. */
export const bindGateway = () => new CmdBody(CmdGatewayEvent.Bind);

/** The Wi-Fi that the gateway is to join. */
export const configWifi = (encryption: string, ssid: string, password: string) =>
  new CmdBody(CmdGatewayEvent.CfgWifi, null, { encryption, ssid, key: password });

export const configSys = (networkPrefer: 'wireless' | 'ethernet') =>
  new CmdBody(CmdGatewayEvent.CfgSys, null, { networkPrefer });
export const useWireless = () => configSys('wireless');
export const useEthernet = () => configSys('ethernet');

/** Sets the gateway's clock, in seconds since 1970. */
export const updateUTC = (seconds: number) =>
  new CmdBody(CmdGatewayEvent.updateUTC, null, { UTC: seconds });

/** The gateway leaves its hotspot and keeps what it was told. It doesn't answer. */
export const exitAPMode = () => new CmdBody(CmdGatewayEvent.ExitAP, null, { save: true });

export const getConnState = () => new CmdBody(CmdGatewayEvent.connState);

export const gatewayInfo = () => new CmdBody(CmdGatewayEvent.Info);

export const rebootGateway = () => new CmdBody(CmdGatewayEvent.Reboot);

export const resetGateway = (gatewaySerialNo?: string) =>
  new CmdBody(CmdGatewayEvent.Reset, gatewaySerialNo);

/** Has the new gateway restore the old one's backup. */
export const replaceGateway = (
  oldSerialNo: string,
  newSerialNo: string,
  time: string,
  bucketName: string,
  pathName: string,
) =>
  new CmdBody(CmdGatewayEvent.Replace, newSerialNo, {
    oldSerialNo,
    backup: { time, bucketName, pathName },
  });

/** Asks whether the gateway is on a cable. The transport puts in the app's own token. */
export const connectGateway = (clientToken: string, gatewaySerialNo?: string) =>
  new CmdBody(CmdGatewayEvent.ConnQuery, gatewaySerialNo, { clientToken });
