/*
 * Drives Background through the simulated phone and real pointer events, with a faked clock, and
 * counts how often the home is reloaded. Absences come first, then rests in front, then a return
 * after the injector has gone. The one count runs on through all steps, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { HomeKnowledge } from '../service/home/home-knowledge';
import { LaunchTarget } from '../service/home/launch-target';
import { LogService } from '../service/log.service';
import { Background } from './background';

describe('coming back to the app', () => {
  it('loads the home anew after a long absence or rest, and only then', async () => {
    const reload = vi.fn();
    const checkCurrentNetAvailable = (onOnline: () => void) => onOnline();
    const log = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        { provide: HomeKnowledge, useValue: { reload } },
        { provide: DiscoverHelperService, useValue: { checkCurrentNetAvailable } },
        { provide: LogService, useValue: { log } },
      ],
    });
    simulatedPhone().kind = 'android';
    TestBed.inject(LaunchTarget).dataExist = true;
    TestBed.inject(Background).listen();
    // Pause is sent again and again until the log hears it, so that nothing below is emitted
    // before the listeners are there.
    await vi.waitFor(() => {
      simulatedPhone().emit('pause');
      expect(log).toHaveBeenCalled();
    });
    // Only the date is faked: waiting and imports still need real timers.
    vi.useFakeTimers({ toFake: ['Date'] });

    // Exactly 10,000 ms is not yet more than the limit; 10,001 is, and brings the one reload.
    for (const absence of [10_000, 10_001]) {
      simulatedPhone().emit('pause');
      vi.setSystemTime(Date.now() + absence);
      simulatedPhone().emit('resume');
    }
    await vi.dynamicImportSettled();
    await vi.waitFor(() => expect(reload).toHaveBeenCalled());
    expect(reload).toHaveBeenCalledOnce();

    // A tablet on the wall is never away.
    for (const rest of [50_000, 60_001]) {
      dispatchEvent(new Event('pointerup'));
      vi.setSystemTime(Date.now() + rest);
      dispatchEvent(new Event('pointerdown'));
    }
    // A card that changes under the finger would be asked for the opposite.
    await vi.dynamicImportSettled();
    expect(reload).toHaveBeenCalledOnce();
    dispatchEvent(new Event('pointerup'));
    await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2));

    // An app that has ended has no services left to ask.
    TestBed.resetTestingModule();
    // Nothing is expected here: a reload that asked the destroyed injector would reject, and the
    // run would fail.
    simulatedPhone().emit('pause');
    vi.setSystemTime(Date.now() + 10_001);
    simulatedPhone().emit('resume');
    await vi.dynamicImportSettled();
  });
});
