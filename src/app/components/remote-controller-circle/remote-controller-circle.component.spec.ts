/*
 * Presses the scene keys of a device in a simulated home, then checks the names they show and the
 * requests that went out. Three cloud calls are replaced by functions that share the record
 * `bound`: binding and unbinding change it and log to `sent`, and the list call returns it, so a
 * reload after a change shows the new state. Timers are faked, so each look at the page first
 * moves the clock on by 10 ms.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../test-home';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { IntelligentService } from '../../service/intelligent.service';
import { RemoteControllerCircleComponent } from './remote-controller-circle.component';

describe('binding scenes to keys', () => {
  let at: TestHome;
  let canEdit: boolean;
  let sent: unknown[][];

  /** The keys by what they run, as the user sees them, and a way to press one. */
  const open = () => {
    const fixture = TestBed.createComponent(RemoteControllerCircleComponent);
    fixture.componentRef.setInput('deviceId', at.idOf('Door keys'));
    fixture.detectChanges();
    const shown = async (root: ParentNode, selector: string) => {
      await vi.advanceTimersByTimeAsync(10);
      fixture.detectChanges();
      return [...root.querySelectorAll<HTMLElement>(selector)];
    };
    const keys = () => shown(fixture.nativeElement as HTMLElement, 'app-scene-key-face button');
    return {
      press: async (index: number) => (await keys())[index].click(),
      names: async () => (await keys()).map((key) => key.textContent!.trim().replace(/\s+/g, ' ')),
      offered: () => shown(document, '[role=dialog] .grid > *'),
    };
  };

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    const scenes = TestBed.inject(IntelligentService);
    scenes.getSceneListFromCloud(at.sim.homeId);
    [canEdit, sent] = [true, []];
    // The variable is read at each call, so a test can still turn editing off after this setup.
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canDeviceEdit').mockImplementation(
      () => canEdit,
    );

    const idOf = (name: string) => scenes.getSceneList().find((scene) => scene.name === name)!.id;
    // Key 1 starts with Film and key 2 is free. Elements count from 1 while `press` counts from 0,
    // so `press(1)` is element 2.
    const bound: Record<string, { autoId: string }> = { 1: { autoId: idOf('Film') } };
    // A copy is handed out, so that a later bind or unbind doesn't alter what the component
    // already holds.
    at.cloud['getSceneSwitchList'] = () => at.reply(() => structuredClone(bound));
    at.cloud['bindSceneSwitch'] = (_: string, autoId: string, device: string, element: number) => {
      sent.push(['bind', device, element]);
      bound[element] = { autoId };
      return at.reply(() => undefined);
    };
    at.cloud['unbindSceneSwitch'] = (_: string, device: string, element: number) => {
      sent.push(['unbind', device, element]);
      delete bound[element];
      return at.reply(() => undefined);
    };
  });

  it('offers a free key what no other key runs, and frees it again', async () => {
    const { press, names, offered } = open();
    expect(await names()).toEqual(['Film', 'Not Bind']);
    await press(1);
    const scenes = await offered();
    // Film is not among them, because key 1 runs it.
    expect(scenes.map(({ textContent }) => textContent!.trim())).toEqual([
      'Back',
      'Leave',
      'Good night',
      'Dinner',
    ]);
    scenes[1].click();
    expect(await names()).toEqual(['Film', 'Leave']);
    // The first press only marks the key, the second unbinds it.
    for (let taps = 0; taps < 2; taps++) await press(1);
    expect(await names()).toEqual(['Film', 'Not Bind']);
    expect(sent).toEqual([
      ['bind', at.idOf('Door keys'), 2],
      ['unbind', at.idOf('Door keys'), 2],
    ]);
  });

  it('asks the cloud before it says that there are no scenes', async () => {
    const { press, offered } = open();
    // With no scenes left in the service nothing is free, so `onSelectScene` has to go through
    // `ensure` before it opens the picker.
    TestBed.inject(IntelligentService).cleanScene(true);
    await press(1);
    expect(await offered()).toHaveLength(4);
  });

  it('takes a scene away with the second press only', async () => {
    const { press, names } = open();
    await press(0);
    // The mark shows in the key's name, but `sent` is still empty: marking is local to the
    // component.
    expect([await names(), sent]).toEqual([['Delete Film', 'Not Bind'], []]);
    await press(0);
    expect(await names()).toEqual(['Not Bind', 'Not Bind']);
    expect(sent).toEqual([['unbind', at.idOf('Door keys'), 1]]);
  });

  it('leaves everything as it is while the device can not be reached', async () => {
    canEdit = false;
    const { press, names, offered } = open();
    // `onScene` returns at its first check, so the bound key gets no mark and the free one opens
    // no picker.
    await press(0);
    await press(1);
    expect([await names(), await offered()]).toEqual([['Film', 'Not Bind'], []]);
  });
});
