/*
 * Checks that a picker holds one open request at a time, and that it shows only from a timer,
 * which the fake clock runs on demand.
 */
import { GridSelectDialogService } from './grid-select-dialog.service';
import { SelectDialogService } from './select-dialog.service';

describe('a picker', () => {
  beforeEach(() => void vi.useFakeTimers());
  const list = [
    { label: 'COM1', value: 1 },
    { label: 'COM2', value: 2 },
  ];

  it('answers the first request, and refuses a second one meanwhile', async () => {
    const picker = new SelectDialogService();
    const first = picker.open({ title: 'Port', list, value: 1 });
    // The refusal must leave the title of the first request untouched, which is checked once the
    // picker shows.
    await expect(picker.open({ title: 'Other', list: [] })).resolves.toEqual({ confirmed: false });
    vi.runAllTimers();
    expect([picker.visible(), picker.title()]).toEqual([true, 'Port']);

    picker.confirm();
    await expect(first).resolves.toEqual({ confirmed: true, value: 1 });
    expect(picker.visible()).toBe(false);
  });

  it('stays away when it was cancelled before it showed', async () => {
    const picker = new GridSelectDialogService();
    const answer = picker.open({ title: 'Kind', list });
    // The pending answer is dropped here, so the timer that is still due sets visible to false.
    picker.cancel();
    vi.runAllTimers();
    expect(picker.visible()).toBe(false);
    await expect(answer).resolves.toEqual({ confirmed: false });
  });
});
