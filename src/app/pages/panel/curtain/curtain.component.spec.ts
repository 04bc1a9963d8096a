/*
 * Tests the curtain page with a motor, a Bluetooth motor and a wall switch key that drives motors,
 * all in a simulated home with fake timers. A test gives an order by the slider's level or by a
 * key, lets reports come in from the simulation or by home.report, and moves the clock past the
 * page's waiting times. It then compares the position shown, the commands in home.sent and the
 * error notices in home.said.
 */
import { of } from 'rxjs';
import { TestPanels } from '../../../../test-panels';
import { CurtainComponent } from './curtain.component';

describe('a curtain', () => {
  let home: TestPanels;
  const level = (Level: string) => ({ Mode: { 1: { Level } } });

  beforeEach(() => {
    vi.useFakeTimers();
    home = new TestPanels();
  });

  it('keeps the slider where it was put while the motor travels, and then shows where it has stopped', () => {
    const { page } = home.open(CurtainComponent, 'Curtains');
    page.level.set(10);
    vi.advanceTimersByTime(2500);
    expect(page.level()).toBe(10);
    // The stop goes straight to the motor, past the page, so home.sent holds just the slider's
    // order. After 3000 ms without news the motor counts as at rest, and its own level replaces
    // the 10.
    home.at.sim.operate(home.at.idOf('Curtains'), { status: { 1: 2 } });
    vi.advanceTimersByTime(3000);
    expect([page.level(), home.sent]).toEqual([60, [['CurtainMotor', { Level: '10' }]]]);
  });

  it('that is stopped before it has moved has not failed', () => {
    const { page, key } = home.open(CurtainComponent, 'Curtains');
    page.level.set(10);
    key('Stop')!.click();
    // The stop order makes the page give up the level order, so the slider falls back at once to
    // the last reported 100, and no failure is due later.
    expect(page.level()).toBe(100);
    vi.advanceTimersByTime(60_000);
    expect(home.said).toEqual([]);
  });

  it.each([
    ['slider', 'key', { Mode: { 1: { Level: '40' } } }],
    ['key', 'slider', { status: { 1: 1 } }],
  ])('that obeys the %s has not failed to do what the %s had told it before', (last, _, told) => {
    const { page, key } = home.open(CurtainComponent, 'Curtains');
    // The motor hears both, and reports only what it does in the end.
    home.at.sim.operate = () => undefined;
    const orders = [() => page.level.set(40), () => key('Off')!.click()];
    // The list has the slider first, so it is turned round for the case in which the slider has
    // the last word.
    if (last === 'slider') orders.reverse();
    for (const order of orders) order();
    home.report('Curtains', told);
    vi.advanceTimersByTime(60_000);
    expect(home.said).toEqual([]);
  });

  it('takes no report of another Bluetooth motor for its own', () => {
    const { page } = home.open(CurtainComponent, 'Roller blind');
    // The motor itself is made unreachable, so the only report is the one sent below for another
    // motor.
    home.at.sim.device(home.at.idOf('Roller blind'))!.alive = 0;
    page.level.set(70);
    home.report('Guest curtains', level('70'));
    // This stays just short of the 30,000 ms the page waits. The last second uses that up, and the
    // slider returns to 0 with a notice.
    vi.advanceTimersByTime(29_000);
    expect(page.level()).toBe(70);
    vi.advanceTimersByTime(1000);
    expect([page.level(), home.sent[0][0], home.said]).toEqual([0, 'mesh', ['control_failed']]);
  });

  it.each([
    ['40', 40, false],
    ['', 100, false],
    ['255', 0, true],
    ['-1', 0, true],
  ])('that reports "%s" stands at %d', (told, shown, needsCalibration) => {
    // The page starts at 100, which the empty report leaves as it is. Levels outside 0 to 100 show
    // as 0 and ask for calibration.
    const { page, text } = home.open(CurtainComponent, 'Curtains');
    home.report('Curtains', level(told));
    expect([page.level(), text().includes('calibrate')]).toEqual([shown, needsCalibration]);
  });

  it('is moved by a key once a motor of the home is bound to it', () => {
    home.report('Shutter switch', { 2: { bindDstAddr: ['gone'] } });
    const { key } = home.open(CurtainComponent, 'Shutter switch', 2);
    const pressed = () =>
      ['Off', 'Stop', 'On'].find((name) => key(name)?.matches('[aria-pressed=true]'));
    expect([!!key('Not Bind'), pressed()]).toEqual([true, undefined]);

    // One known motor is enough for the key to count as bound, even with an unknown one beside it.
    home.report('Shutter switch', { 2: { bindDstAddr: ['gone', home.at.idOf('Curtains')] } });
    expect([!!key('Not Bind'), pressed()]).toEqual([false, 'Stop']);
    key('Off')!.click();
    vi.advanceTimersByTime(60_000);
    expect([pressed(), home.sent[0][1], home.said]).toEqual(['Off', { status: { 2: 1 } }, []]);
    // A key shows what its motor told last, so status 0 from the motor moves the mark from Off to
    // On.
    home.report('Curtains', { status: { 1: 0 } });
    expect(pressed()).toBe('On');
  });

  it('is moved also by a key whose motor another phone has just added', () => {
    vi.setSystemTime(Date.now() + 3_600_000);
    // The cloud gives no answer about its devices, and a motor the home doesn't know must then not
    // be taken for gone.
    home.at.cloud['getAllShadow'] = () => of(null);
    home.report('Shutter switch', { 2: { bindDstAddr: ['new'] } });
    const { key } = home.open(CurtainComponent, 'Shutter switch', 2);
    expect([!!key('Not Bind'), !!key('Stop')]).toEqual([false, true]);
  });
});
