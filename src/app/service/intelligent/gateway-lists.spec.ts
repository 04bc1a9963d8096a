/*
 * Plays reports of a simulated gateway into a test home and checks what the app makes of them. The
 * table compares the messages that screens hear; the later tests read the resulting state from the
 * security and scene services. Reports are handled by way of timers, so `vi.runAllTimers()` stands
 * between telling and checking.
 */
import { TestHome } from '../../../test-home';
import { TestBed } from '@angular/core/testing';
import { EventBusService } from '../event/event-bus.service';
import { IntelligentService } from '../intelligent.service';
import { SecurityService } from '../security.service';

/**
 * The trigger is JSON text inside the entry, as it is stored.
 */
const TIMER = { trigger: '[{"type":"timer","deviceTimer":1}]' };

describe('what a gateway keeps itself', () => {
  let at: TestHome;
  let scenes: IntelligentService;

  beforeEach(() => {
    // Comes before the home is opened, so that timers started while opening are fake as well.
    vi.useFakeTimers();
    at = new TestHome().open();
    scenes = TestBed.inject(IntelligentService);
  });

  /** In the demo home, timer 1 and linkage 1 exist, and 2 is a light group. */
  it.each<[string, object, string[]]>([
    ['a new timer', { automation: { 5: TIMER } }, ['add_scene 5']],
    ['an automation of the cloud', { automation: { 5: { trigger: '[]' } } }, []],
    ['a changed timer', { automation: { 1: { enable: 0 } } }, ['update_scene 1']],
    ['timers that are gone', { automation: { 1: null, 5: null } }, ['delete_scene 1']],
    ['the alarm', { automation: { 999: { enable: 2 } } }, ['update_security']],
    [
      'an armed range that was changed',
      { automation: { 999: { enable: 1, range: '{"7":{"devlists":"[\\"a\\"]"}}' } } },
      ['update_security', 'update_security_range'],
    ],
    ['an alarm without a word', { automation: { 999: null } }, []],
    [
      'linkages and light groups',
      { linkage: { 1: { enable: 0 }, 2: { enable: 0 }, 3: {}, 4: { type: 'group' } } },
      ['update_linkage 1', 'update_light_group 2', 'add_linkage 3', 'add_light_group 4'],
    ],
    [
      'linkages and light groups that are gone',
      { linkage: { 1: null, 2: null, 3: null } },
      ['delete_linkage 1', 'delete_light_group 2'],
    ],
  ])('tells the screens of %s', (_, reported, expected) => {
    // Ids that the home doesn't hold matter here: of { 1: null, 5: null } only timer 1 is reported
    // as deleted, because 5 was never there.
    at.sim.tell({ serial: at.sim.mainGateway!, reported: { ...reported } });
    vi.runAllTimers();
    // A message with an id becomes 'add_scene 5'; one without, such as 'update_security', loses
    // the trailing space by trim().
    expect(at.heard.map(({ action, id = '' }) => `${action} ${id}`.trim())).toEqual(expected);
  });

  it('is the arming, too', () => {
    const security = TestBed.inject(SecurityService);
    at.sim.arm(1);
    vi.runAllTimers();
    expect(security.securityStatus).toBe(1);

    // The key '7' comes back as the number 7 and the inner JSON text as a list, while range 8,
    // told as null, is left out.
    const range = JSON.stringify({ 7: { name: 'Night', devlists: '["a"]' }, 8: null });
    at.sim.tell({ serial: at.sim.mainGateway!, reported: { automation: { 999: { range } } } });
    vi.runAllTimers();
    expect(security.getSecurityRange()).toEqual([{ id: 7, name: 'Night', devlists: ['a'] }]);

    // Signing out has to empty both the arming and the automations, or the next home would start
    // with them.
    TestBed.inject(EventBusService).publish('signed_out');
    expect([security.securityStatus, scenes.getAutoList(true, true)]).toEqual([0, []]);
  });

  it('loses a device that has left a linkage', () => {
    // Only `b` is told as null, so `a` must keep its channel 1.
    const devlists = { a: [1], b: null };
    at.sim.tell({ serial: at.sim.mainGateway!, reported: { linkage: { 1: { devlists } } } });
    vi.runAllTimers();
    expect(scenes.getLinkageList()[0].devlists).toEqual({ a: [1] });
  });
});
