import { stepPage } from '../../../service/engmode/steps';
import type { EngmodeService } from '../../../service/engmode.service';
import type { NavigatorService } from '../../../service/navigator/navigator.service';

/** Returns to where the trying out began: the gateway's page, or the end of an installation. */
export function leaveTryOut(engmode: EngmodeService, navigator: NavigatorService): void {
  if (engmode.getGatewayTrialFlag()) {
    engmode.setGatewayTrialFlag(false);
    navigator.navigateBack('/engmode/gateway-management');
  } else {
    engmode.setCompleteTrialFlag(false);
    navigator.navigateBack(stepPage('complete'), { finished: true });
  }
}
