/*
 * Switches single channels by the key on the panel and checks both what is sent and what the page
 * shows afterwards. The test home notes the road and payload of a command, and the error codes
 * told to the user.
 */
import { TestPanels } from '../../../../test-panels';
import { SwitchOneGangComponent } from './switch-one-gang.component';

describe('the channel of a switch', () => {
  let home: TestPanels;

  beforeEach(() => {
    vi.useFakeTimers();
    home = new TestPanels();
  });

  it.each([
    ['Cinema switch', 3, 'Starry ceiling', 'Switch_3gang'],
    ['Garage gateway', 2, 'Workbench light', 'VeltaSwitch_2gang'],
    ['Play lights', 1, 'Play light', 'mesh'],
  ])('of "%s" is switched on its own road', (name, channel, title, road) => {
    const { page, key } = home.open(SwitchOneGangComponent, name, channel);
    key(title)!.click();
    vi.advanceTimersByTime(20_000);
    // Exactly one command, which names just the channel that was opened: for channel 3 the payload
    // is `{ status: { 3: 1 } }`.
    expect(home.sent).toEqual([[road, { status: { [channel]: 1 } }]]);
    expect([page.isOn(), home.said]).toEqual([true, []]);
  });

  it('sees somebody else switch it off right after it was switched on', () => {
    const { page, key } = home.open(SwitchOneGangComponent, 'Desk lamp');
    key('Desk lamp')!.click();
    vi.advanceTimersByTime(2000);
    expect(page.isOn()).toBe(true);
    // No time passes between this report and the next check, so it has to win at once.
    home.report('Desk lamp', { status: { 1: 0 } });
    expect(page.isOn()).toBe(false);
  });

  it('stays off, and says why, when the command does not leave', () => {
    home.hasRoad = false;
    const { page, key } = home.open(SwitchOneGangComponent, 'Desk lamp');
    key('Desk lamp')!.click();
    expect([page.isOn(), home.said]).toEqual([false, [2014]]);
  });
});
