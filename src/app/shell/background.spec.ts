import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { GlobalUpdateService } from '../service/global-update.service';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { Background } from './background';

describe('coming back to the app', () => {
  it('loads the home anew after a long absence, and only then', async () => {
    const getThingShadowByHttp = vi.fn();
    const checkCurrentNetAvailable = (onOnline: () => void) => onOnline();
    const log = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        { provide: GlobalUpdateService, useValue: { getThingShadowByHttp } },
        { provide: DiscoverHelperService, useValue: { checkCurrentNetAvailable } },
        { provide: LogService, useValue: { log } },
      ],
    });
    simulatedPhone().kind = 'android';
    TestBed.inject(LaunchTarget).dataExist = true;
    TestBed.inject(Background).listen();
    await vi.waitFor(() => {
      simulatedPhone().emit('pause');
      expect(log).toHaveBeenCalled();
    });
    vi.useFakeTimers({ toFake: ['Date'] });

    for (const absence of [10_000, 10_001]) {
      simulatedPhone().emit('pause');
      vi.setSystemTime(Date.now() + absence);
      simulatedPhone().emit('resume');
    }
    await vi.dynamicImportSettled();
    await vi.waitFor(() => expect(getThingShadowByHttp).toHaveBeenCalled());
    expect(getThingShadowByHttp).toHaveBeenCalledOnce();
  });
});
