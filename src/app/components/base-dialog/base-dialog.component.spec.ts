/*
 * Tries the dialog inside small host pages in a real document, because most of its work is moving
 * elements, focus and `inert` about. There is no `ion-app` here, so open dialogs are appended to
 * the body. Pages are left and entered by dispatching Ionic's events by hand. Each test of the
 * group starts with the dialog open.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { CustomToastService } from '../../service/custom-toast.service';
import { BaseDialogComponent } from './base-dialog.component';

/**
 * The schema lets `ion-router-outlet` stand as a plain element. `OpenDialogs` looks it up by that
 * name to make it inert, and the section plays the page inside it.
 */
@Component({
  template: `
    <ion-router-outlet>
      <section>
        <button type="button">Delete</button>
        <base-dialog
          [canClickModal]="canClick()"
          [(visible)]="visible"
          (hide)="hidden = hidden + 1"
        >
          <h2 class="dialog-header">Delete the room?</h2>
        </base-dialog>
      </section>
    </ion-router-outlet>
  `,
  imports: [BaseDialogComponent],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
})
class HostPage {
  readonly canClick = signal(true);
  readonly visible = signal(false);
  hidden = 0;
}

/**
 * One signal gives both the visibility and the content, so emptying it closes the dialog and
 * clears its text in the same pass.
 */
@Component({
  template: `<base-dialog [visible]="!!room()">{{ room() }}</base-dialog>`,
  imports: [BaseDialogComponent],
})
class ForgetfulPage {
  readonly room = signal('Kitchen');
}

it('is seen as it was while it goes, though its page has emptied it', async () => {
  const { style } = document.documentElement;
  // Without a duration `leaveBehind` returns before it copies anything.
  style.setProperty('--calm', '220ms');
  const fixture = TestBed.createComponent(ForgetfulPage);
  fixture.autoDetectChanges();
  fixture.componentInstance.room.set('');
  // `ngOnChanges` of the dialog runs before the text inside it is updated, so the copy still reads
  // "Kitchen".
  fixture.detectChanges();
  const leaving = () => document.querySelector<HTMLElement>('.leaving');
  expect([leaving()?.textContent.trim(), leaving()?.inert]).toEqual(['Kitchen', true]);
  await vi.waitFor(() => expect(leaving()).toBeNull());
  style.removeProperty('--calm');
});

describe('a dialog', () => {
  let fixture: ComponentFixture<HostPage>;
  let page: HostPage;
  let view: HTMLElement;

  const show = async (visible: boolean) => {
    page.visible.set(visible);
    await fixture.whenStable();
  };
  const frame = () => document.querySelector<HTMLElement>('[role=dialog]');
  const backdrop = () => document.querySelector<HTMLElement>('.backdrop');

  beforeEach(async () => {
    fixture = TestBed.createComponent(HostPage);
    fixture.autoDetectChanges();
    page = fixture.componentInstance;
    view = fixture.nativeElement as HTMLElement;
    // The dialog remembers the focused element as it opens, so the button must have the focus
    // before `show(true)`.
    view.querySelector('button')?.focus();
    await show(true);
  });

  it('lies outside its page, which can not be reached, and gives everything back', async () => {
    expect(view.contains(frame())).toBe(false);
    expect(view.querySelector<HTMLElement>('ion-router-outlet')?.inert).toBe(true);
    expect(document.activeElement).toBe(frame());

    await show(false);
    expect(frame()).toBeNull();
    expect(view.querySelector<HTMLElement>('ion-router-outlet')?.inert).toBe(false);
    expect(document.activeElement?.textContent).toBe('Delete');
    expect(view.querySelector('base-dialog')).not.toBeNull();
  });

  it('closes at a tap beside it, but not at the second one of those that have opened it', async () => {
    const tapBeside = async () => {
      backdrop()?.click();
      await fixture.whenStable();
      return [page.visible(), page.hidden];
    };
    await show(false);
    // Opened at 1000, a tap at 1000 is 0 ms old and counts as the second of a double tap. At 1400
    // it is 400 ms, past the limit of 350, and closes the dialog.
    const clock = vi.spyOn(performance, 'now').mockReturnValue(1000);
    await show(true);
    expect(await tapBeside()).toEqual([true, 0]);
    clock.mockReturnValue(1400);
    expect(await tapBeside()).toEqual([false, 1]);
  });

  it.each([
    ['a dialog', () => show(true)],
    ['an alert', () => document.dispatchEvent(new CustomEvent('ionAlertWillPresent'))],
  ])('keeps %s from a finger that comes down where it was before', async (_, open) => {
    const shields = () =>
      [...document.querySelectorAll<HTMLElement>('[style*="fixed"]')].map(({ style }) => style.top);
    await show(false);
    // The shield is a square reaching 24 px from the tap to each side: 124 - 24 gives the top of
    // 100px looked for below. The click alone only stores the place; opening something lays the
    // shield.
    view.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX: 70, clientY: 124 }));
    expect(shields()).not.toContain('100px');
    await open();
    expect(shields()).toContain('100px');
    // A second shield follows in the next animation frame, and each stays for 500 ms.
    await vi.waitFor(() => expect(shields()).not.toContain('100px'));
  });

  it('stays when it needs an answer, and keeps the back button', async () => {
    page.canClick.set(false);
    await fixture.whenStable();
    backdrop()?.click();
    frame()?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    // Who takes the phone's back button keeps it from the page.
    const taken = vi.fn((press: () => void) => press());
    // Plays the toolkit's part by running the handler at once. The handler must be registered even
    // though it closes nothing, or the press would go on to the page.
    const register = (priority: number, press: () => void) => priority > 0 && taken(press);
    document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
    await fixture.whenStable();
    expect(taken).toHaveBeenCalledOnce();
    expect([page.visible(), page.hidden]).toEqual([true, 0]);
  });

  // The handler asks `isHolding` at the moment of the press, so the first press does nothing and
  // the second closes.
  it('hears what is being saved out before the back button closes it', async () => {
    const holds = vi.spyOn(TestBed.inject(CustomToastService), 'isHolding').mockReturnValue(true);
    const register = (priority: number, press: () => void) => priority > 0 && press();
    const press = () =>
      document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
    press();
    expect(page.visible()).toBe(true);
    holds.mockReturnValue(false);
    press();
    expect(page.visible()).toBe(false);
  });

  it('leaves with its page, and is there again when the page comes back', async () => {
    const section = view.querySelector('section');
    // The event doesn't bubble; the dialog hears it because it listens on the document in the
    // capture phase. `visible` stays true meanwhile, which is why entering lifts the dialog again.
    section?.dispatchEvent(new CustomEvent('ionViewWillLeave'));
    await fixture.whenStable();
    expect(section?.contains(frame())).toBe(true);
    section?.dispatchEvent(new CustomEvent('ionViewWillEnter'));
    await fixture.whenStable();
    expect(section?.contains(frame())).toBe(false);

    fixture.destroy();
    expect(frame()).toBeNull();
  });

  it('does not come back with a page around its own, which stays left', async () => {
    const [outer, own] = [view.querySelector('ion-router-outlet'), view.querySelector('section')];
    const tell = (page: Element | null, event: string) =>
      page?.dispatchEvent(new CustomEvent(event));
    // Both pages are noted as left, and entering the outer one strikes out only that one. With its
    // own page still on the list, the dialog stays in its place there.
    tell(own, 'ionViewWillLeave');
    tell(outer, 'ionViewWillLeave');
    tell(outer, 'ionViewWillEnter');
    await fixture.whenStable();
    expect(own?.contains(frame())).toBe(true);
  });
});
