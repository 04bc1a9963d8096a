import type { Cloud } from './cloud';

/** What a touch-panel gateway shows on its own screen. */
export const gatewayUi = (cloud: Cloud) => ({
  /** With one of the three, each a JSON text. */
  configTouchPanelGateway: (params: {
    homeId: string;
    serialNo: string;
    mainParams?: string;
    sortScene?: string;
    sortDevice?: string;
  }) => cloud.post('gateway-ui-management/config-service', params),
});
