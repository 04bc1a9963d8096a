/*
 * Checks the notices by calling `CustomToastService` and reading what the widget has drawn.
 * Creating the widget puts its own functions into the service, so it has to exist before a test
 * shows anything. Time is faked: `pass` moves it on and then renders, which is why even `pass(0)`
 * is needed before a look at the view.
 */
import { TestBed } from '@angular/core/testing';
import { CustomToastService } from '../../service/custom-toast.service';
import { ToastWidgetComponent } from './toast-widget.component';

describe('the toast host', () => {
  let toast: CustomToastService;
  let view: HTMLElement;
  let pass: (ms: number) => void;

  beforeEach(() => {
    vi.useFakeTimers();
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    const fixture = TestBed.createComponent(ToastWidgetComponent);
    toast = TestBed.inject(CustomToastService);
    view = fixture.nativeElement as HTMLElement;
    pass = (ms) => {
      vi.advanceTimersByTime(ms);
      fixture.detectChanges();
    };
  });

  // Null once no notice is drawn, which differs from one that is still there but fading.
  const state = () => {
    const box = view.querySelector('.box');
    return box && `${box.textContent?.trim()}${box.classList.contains('fading') ? ', fading' : ''}`;
  };
  const tap = () => view.querySelector<HTMLElement>('.layer')?.click();

  it('shows a notice for three seconds, then lets it fade', () => {
    // A duration of 0 counts as none given, so the usual 3000 ms apply, and 500 more for the
    // fading.
    toast.showToast({ message: 'Saved', duration: 0 });
    pass(2999);
    expect(state()).toBe('Saved');
    pass(1);
    expect(state()).toBe('Saved, fading');
    pass(500);
    expect(state()).toBeNull();
  });

  it('gives each notice its full time, whatever was hidden or due before it', () => {
    toast.showSuccessToast('First');
    pass(2900);
    // The end of the first notice, this delayed hiding and the fade begun on the next line are all
    // pending now. Showing the second must clear every one of them, or it would be cut short.
    toast.hideToast(50);
    toast.hideToast();
    toast.showFailToast('Second');
    pass(2999);
    expect(state()).toBe('Second');
    pass(1);
    expect(state()).toBe('Second, fading');
  });

  it('keeps a waiting notice until it is hidden, and holds touches and Enter back', () => {
    const heard = vi.fn();
    // The widget catches keys on the document in the capture phase, before they get to the body,
    // so a key held back is never heard here.
    document.body.addEventListener('keydown', heard, { once: true });
    // A wait takes no notice of its duration: a minute later it is still there.
    toast.showWaitToast('Saving', { duration: 1000 });
    pass(60_000);
    tap();
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    pass(0);
    expect(state()).toBe('Saving');
    expect(heard).not.toHaveBeenCalled();
    const isThrough = () => view.querySelector('.layer')!.classList.contains('through');
    toast.hideToast(1000);
    pass(999);
    expect(isThrough()).toBe(false);
    pass(1);
    expect(isThrough()).toBe(true);
    pass(500);
    expect(state()).toBeNull();
  });

  it('holds nobody for ever, should a wait have lost its end', () => {
    toast.showWaitToast('Saving');
    // The hold ends after 90 s, between the two checks. Only the hold goes; the words stay.
    pass(60_000);
    expect(toast.isHolding()).toBe(true);
    pass(60_000);
    expect([toast.isHolding(), state()]).toEqual([false, 'Saving']);
    toast.showWaitToast('Saving');
    toast.hideToast();
    // The hold's timer still fires after the notice has gone, and must not bring it back.
    pass(120_000);
    expect(state()).toBeNull();
  });

  it('lets the title bar’s icon lead out of a wait that may be left', () => {
    const back = vi.fn();
    const bar = document.createElement('vob-nav-bar');
    bar.innerHTML = '<div class="start"><button></button></div>';
    bar.querySelector('button')!.addEventListener('click', back);
    // The bar isn't attached to the page, so the document is made to answer that its button lies
    // under the touch.
    document.elementsFromPoint = () => [bar.querySelector('button')!, bar];
    for (const canLeave of [false, true]) {
      toast.showWaitToast('Loading', { canLeave });
      pass(0);
      tap();
      // The count runs on over both rounds: 0 after the wait that holds, 1 after the one that may
      // be left.
      expect(back).toHaveBeenCalledTimes(Number(canLeave));
    }
  });

  it('lets touches through only for the notice that asked for it', () => {
    const through = () => view.querySelector('.layer')?.classList.contains('through');
    toast.showModuleWaitMessageToast('wait', 'add', undefined, true);
    pass(0);
    expect(through()).toBe(true);
    toast.showSuccessToast('Added');
    pass(0);
    expect(through()).toBe(false);
    tap();
    pass(500);
    expect(state()).toBeNull();
  });

  it('leaves only a failure of the page before to be read on the home page', () => {
    for (const show of ['showWaitToast', 'showSuccessToast', 'showFailToast'] as const) {
      toast[show](show);
      // A failure stays until its own time is over; the other two start to fade here and are gone
      // after 500 ms.
      toast.hideUnlessFailure();
      pass(500);
      expect(state()).toBe(show === 'showFailToast' ? show : null);
    }
  });

  it('speaks up about a failure, and politely about the rest', () => {
    toast.showFailToast('Lost');
    pass(0);
    expect(view.querySelector('[role=alert]')?.textContent).toBe('Lost');
    toast.showSuccessToast('Found');
    pass(0);
    expect(view.querySelector('[role=status]')?.textContent).toBe('Found');
    // The region is expected to be there and empty; were it missing, `?.` would give undefined and
    // the check would fail.
    expect(view.querySelector('[role=alert]')?.textContent).toBe('');
  });
});
