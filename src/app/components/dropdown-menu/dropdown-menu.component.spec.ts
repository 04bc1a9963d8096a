/*
 * Drives the menu through a small host page, by clicks and keys, and reads the result from the
 * document and from the host's `chosen` list. Each step waits until the fixture is stable, so the
 * checks see the menu as it was drawn after that step. The host marks the entry with value 2 and
 * sets `searchVisible` in every test, so whether a search appears depends on the number of
 * entries.
 */
import { Component, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { DropdownMenuComponent, type DropdownOption } from './dropdown-menu.component';

@Component({
  template: `
    <dropdown-menu searchVisible [options]="options()" [value]="2" (change)="chosen.push($event)">
      Homes
    </dropdown-menu>
  `,
  imports: [DropdownMenuComponent],
})
class HostPage {
  readonly options = signal<DropdownOption<number>[]>([]);
  readonly chosen: number[] = [];
}

describe('a menu', () => {
  let fixture: ComponentFixture<HostPage>;
  let page: HostPage;

  const homes = (count: number): DropdownOption<number>[] =>
    Array.from({ length: count }, (_, value) => ({ value, label: `Home ${value}` }));
  const entries = () => [...document.querySelectorAll<HTMLElement>('[role=menu] button')];
  const search = () => document.querySelector<HTMLInputElement>('input[type=search]');
  const labels = () => entries().map(({ textContent }) => textContent?.trim());
  const act = async (action: () => void) => {
    action();
    await fixture.whenStable();
  };
  // The options are set before the click, because a menu that is open keeps the entries it has.
  const open = async (options: DropdownOption<number>[]) => {
    await act(() => page.options.set(options));
    await act(() => fixture.nativeElement.querySelector('button').click());
  };
  // Sent to the element with the focus, and bubbling, so that a listener further up hears it too.
  // An event made by script moves no focus itself; where the focus changes, the menu has done it.
  const press = (key: string) =>
    act(() =>
      document.activeElement?.dispatchEvent(
        new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
      ),
    );

  beforeEach(() => {
    fixture = TestBed.createComponent(HostPage);
    fixture.autoDetectChanges();
    page = fixture.componentInstance;
  });

  it('tells which entry was chosen, and closes', async () => {
    await open(homes(3));
    await act(() => entries()[1]!.click());
    expect([page.chosen, entries()]).toEqual([[1], []]);
  });

  it('runs the action of an entry instead', async () => {
    const callback = vi.fn();
    await open([{ value: 0, label: 'Scan', callback }]);
    await act(() => entries()[0]!.click());
    expect(callback).toHaveBeenCalledOnce();
    expect([page.chosen, entries()]).toEqual([[], []]);
  });

  it('stays open when an entry can not be chosen', async () => {
    await open([{ value: 0, label: 'Scan', disable: true }]);
    await act(() => entries()[0]!.click());
    expect([page.chosen, entries().length]).toEqual([[], 1]);
  });

  it('offers a search from nine entries on, which minds capitals', async () => {
    await open(homes(8));
    expect(search()).toBeNull();
    await press('Escape');

    // The ninth entry brings the search, and differs from the typed word only in its small first
    // letter.
    await open([...homes(8), { value: 8, label: 'home 8' }]);
    await act(() => {
      search()!.value = 'Home';
      search()!.dispatchEvent(new Event('input'));
    });
    expect(labels()).not.toContain('home 8');
    await press('Escape');

    // Opening again must start with an empty search and the full list.
    await open(page.options());
    expect([search()!.value, labels().includes('home 8')]).toEqual(['', true]);
  });

  it('is walked by keyboard, from the marked entry on, and gives the focus back', async () => {
    await open(homes(3));
    // The focus starts on Home 2, the marked and last entry, so one step down wraps round to Home
    // 0, and a step up from there wraps back.
    expect(document.activeElement?.ariaChecked).toBe('true');
    await press('ArrowDown');
    expect(document.activeElement?.textContent).toContain('Home 0');
    await press('ArrowUp');
    expect(document.activeElement?.textContent).toContain('Home 2');
    await press('Tab');
    expect(entries()).toEqual([]);
    expect(document.activeElement?.textContent).toContain('Homes');
  });

  it('keeps its entries while it is open', async () => {
    await open(homes(3));
    // The host now offers one home, but the list under the user's finger must not shrink.
    await act(() => page.options.set(homes(1)));
    expect(labels()).toHaveLength(3);
  });
});
