/*
 * Tests when the way off a page is open, and what is asked first if work there is unsaved. The
 * toast and the navigator are plain objects: signals hold their state, and the toast keeps the
 * handlers of its buttons, so a test answers a question by calling one. Time is faked and moves
 * only where a test advances it.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { NavigatorService } from './navigator.service';
import { WayOut } from './way-out';

describe('the way out of a page', () => {
  let way: WayOut;
  let visit: Visit;
  const isHeld = signal(false);
  let answers: Record<string, () => void>;
  const hideAlert = vi.fn();
  const go = vi.fn();
  const hasPane = signal(false);
  const isChanging = signal(false);
  // Leaves the change under way until the test itself ends it.
  const navigateBack = vi.fn(() => isChanging.set(true));

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    isHeld.set(false);
    isChanging.set(false);
    answers = {};
    visit = new Visit();
    const showAlertDialog: CustomToastService['showAlertDialog'] = (_, __, ...buttons) => {
      for (const button of buttons) {
        // A later question overwrites an earlier one's handlers under the same text. Buttons given
        // as plain strings have no handler and are skipped.
        if (typeof button === 'object') answers[button.text] = button.handler!;
      }
    };
    const toast = { isHolding: isHeld, showAlertDialog, hideAlert };
    TestBed.configureTestingModule({
      providers: [
        { provide: CustomToastService, useValue: toast },
        {
          provide: NavigatorService,
          useValue: {
            ...{ here: visit, getCurrentUrl: () => '/scene/detail' },
            ...{ hasPane, isChanging, navigateBack },
          },
        },
      ],
    });
    way = TestBed.inject(WayOut);
  });

  it('is closed while something is saved; a link waits for the end', async () => {
    isHeld.set(true);
    way.back(go);
    way.follow(go);
    await vi.advanceTimersByTimeAsync(5000);
    expect(go).not.toHaveBeenCalled();
    isHeld.set(false);
    await vi.advanceTimersByTimeAsync(1000);
    // One call for two requests: the `follow` was kept, the `back` was not.
    expect(go).toHaveBeenCalledOnce();
  });

  it('leaves the field first, and waits if that saves something', () => {
    const field = document.body.appendChild(document.createElement('input'));
    // The first blur saves nothing, so `go` runs; the second starts a save, so it doesn't. Each
    // round needs `back` to take the focus away, else the list would never empty.
    const saves = [false, true];
    field.addEventListener('blur', () => isHeld.set(saves.shift()!));
    while (saves.length) {
      field.focus();
      way.back(go);
    }
    expect(go).toHaveBeenCalledOnce();
    field.remove();
  });

  it.each(['back', 'leave', 'follow'] as const)('leads on from a page that is done: %s', (by) => {
    const leadOn = vi.fn();
    way.leadOn(visit, 3000, leadOn);
    way[by](go);
    // Goes past the 3000 ms, so a step that ran early and then again by its timer would count
    // twice.
    vi.advanceTimersByTime(5000);
    expect(leadOn).toHaveBeenCalledOnce();
    expect(go).toHaveBeenCalledTimes(by === 'back' ? 0 : 1);
  });

  it('asks for what the page in front has not saved, for as long as it is there', () => {
    const save = vi.fn();
    const stop = way.watch({ visit: () => visit, isChanged: () => true, save });
    way.leave(go);
    answers['alert.confirm']();
    expect(save).toHaveBeenCalledOnce();
    way.leave(go);
    answers['alert.cancel']();
    expect(go).toHaveBeenCalledOnce();

    hideAlert.mockClear();
    way.leave(go);
    visit.unsubscribe();
    expect(hideAlert).toHaveBeenCalledOnce();
    // This answer comes too late: the page is gone, so the count of saves stays at one.
    answers['alert.confirm']();
    expect(save).toHaveBeenCalledOnce();
    stop();
    way.leave(go);
    expect(go).toHaveBeenCalledTimes(2);
  });

  it.each([
    ['that goes with its home', false, {}, true],
    ['that stays', false, { keepsHome: true }, false],
    ['that goes with the pane', true, { keepsHome: true }, true],
  ])('leads back to unsaved work under the page in front %s', (_, isBeside, how, isAsked) => {
    hasPane.set(isBeside);
    const saved: string[] = [];
    const left = new Visit();
    // An ended visit marks the page as not in front. A new one stands for its return later, which
    // the watcher sees because it is given a function and not the visit itself.
    left.unsubscribe();
    let below = left;
    const isChanged = () => true;
    way.watch({ visit: () => below, isChanged, save: () => saved.push('scene') });
    way.watch({ visit: () => visit, isChanged, save: () => saved.push('time') });
    way.leave(go, how);
    answers['alert.cancel']();
    expect(navigateBack.mock.calls).toEqual(isAsked ? [['/scene/detail']] : []);
    expect(go).toHaveBeenCalledTimes(isAsked ? 0 : 1);
    isChanging.set(false);
    TestBed.tick();
    vi.advanceTimersByTime(100);
    // Without this, the confirm below could still be that of the first question, which would save
    // "time". In the row that isn't asked, nothing is stored afterwards, hence the `?.` there.
    answers = {};
    below = new Visit();
    vi.advanceTimersByTime(100);
    answers['alert.confirm']?.();
    expect(saved).toEqual(isAsked ? ['scene'] : []);
  });

  it('asks for what is being sorted on the home page only if the home page goes, too', () => {
    const save = vi.fn();
    way.watch({ isChanged: () => true, save });
    way.leave(go, { keepsHome: true });
    expect(go).toHaveBeenCalledOnce();
    way.leave(go);
    expect(go).toHaveBeenCalledOnce();
    // Another home may be open by then.
    visit.unsubscribe();
    answers['alert.confirm']();
    expect([hideAlert.mock.calls.length, save.mock.calls.length]).toEqual([1, 0]);
  });
});
