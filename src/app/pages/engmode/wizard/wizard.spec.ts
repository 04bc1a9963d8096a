/*
 * Plays the installer on the wizard's pages: taps buttons and checks what ends up in
 * EngmodeService. Before each test the demo template is loaded into that service, and toasts and
 * navigation are replaced by recorders that push into one list, so messages and routes can be
 * compared in the order they came. As navigation is only recorded, a test that needs a second page
 * destroys the first and opens the next itself, while the service carries the work across.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { DEMO_TEMPLATE } from '../../../../../simulator/cloud/demo-template';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { type TemplateDevice, templateContent } from '../../../service/model/template';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { AddSceneComponent } from '../add-scene/add-scene.component';
import { AssociateSceneComponent } from '../associate-scene/associate-scene.component';
import { CompleteDeviceInfoComponent } from '../complete-device-info/complete-device-info.component';
import { CreateTemplateComponent } from '../create-template/create-template.component';
import { PlcKeyBindingComponent } from '../plc-key-binding/plc-key-binding.component';
import type { WizardStep } from './wizard-step';

let engmode: EngmodeService;
let fixture: ComponentFixture<unknown>;
/** What the installer was told, and where he was led. */
let seen: unknown[];

const device = (wanted: string) => engmode.toInstallDevices.find(({ id }) => id === wanted);

/**
 * One second outlasts the 800 ms for which a wizard step holds back a change, so afterwards the
 * change is in engmode as well.
 */
async function settle(): Promise<void> {
  await vi.advanceTimersByTimeAsync(1000);
  fixture.detectChanges();
}

/**
 * The entering hook is called by hand. It reads the rooms out of engmode, so the template must be
 * loaded before. The fixture goes into the shared variable, from which afterEach destroys it.
 */
async function open<Step extends WizardStep>(type: Type<Step>): Promise<Step> {
  const page = (fixture = createPage(type)).componentInstance;
  page.ionViewWillEnter();
  await settle();
  return page;
}

/** Each time the last button with these words. */
async function tap(...names: string[]): Promise<void> {
  for (const name of names) {
    // Where the words occur twice, the later button in the document is taken. Runs of white space
    // count as one blank. If no button has the words, the click throws and the test fails.
    [...document.querySelectorAll('button')]
      .findLast(({ textContent }) => textContent.replace(/\s+/g, ' ').trim() === name)!
      .click();
    await settle();
  }
}

beforeEach(() => {
  // Comes first, so that timers started while the home opens are on the fake clock too.
  vi.useFakeTimers();
  new TestHome().open();
  engmode = TestBed.inject(EngmodeService);
  const { rooms, devices, scenes, automation } = engmode.reconfigTplData(
    templateContent(DEMO_TEMPLATE.content),
  );
  engmode.setToInstallAllData(rooms, devices, scenes, automation);
  engmode.setNewTemplateName('Flat');
  seen = [];
  const toast = TestBed.inject(CustomToastService);
  // Notes the code without its module: a refusal appears as "please_select_floor", while the two
  // spies below note their first argument whole.
  vi.spyOn(toast, 'showModuleErrorToast').mockImplementation((_, code) => seen.push(code));
  vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => seen.push(code));
  vi.spyOn(toast, 'showAlertDialog').mockImplementation((title) => seen.push(title));
  for (const way of ['navigateForward', 'navigateBack'] as const) {
    vi.spyOn(TestBed.inject(NavigatorService), way).mockImplementation((url) => seen.push(url));
  }
});
afterEach(() => {
  // Destroying a wizard step stores a change that still waits, so the draft is cleared only after
  // it.
  fixture.destroy();
  engmode.clearTmpData();
  vi.useRealTimers();
});

describe('the house', () => {
  it('gives a floor another name, with its rooms', async () => {
    await open(CreateTemplateComponent);
    // The first "OK" comes before a floor is picked and is refused. After "5F" the rooms of that
    // floor carry the prefix 6, and the bedroom on the other floor keeps its 3.
    await tap('Edit 1F', 'OK', '5F', 'OK');
    expect(seen).toEqual(['please_select_floor']);
    expect(engmode.toInstallRooms.map(({ fullName }) => fullName)).toEqual([
      '6-Living room',
      '6-Kitchen',
      '3-Bedroom',
    ]);
  });

  it.each([
    ['its room', ['Delete Living room', 'Delete']],
    ['its tile', ['TouchPanelGateway', 'Delete TouchPanelGateway']],
  ])('frees the devices of a gateway that goes with %s', async (_, taps) => {
    await open(CreateTemplateComponent);
    await tap(...taps);
    expect(engmode.toInstallGateWays.map(({ id }) => id)).toEqual(['2']);
    // Device 5 hung on the deleted gateway and is freed; device 7 stays with gateway 2.
    expect([device('5')?.gatewayId, device('7')?.gatewayId]).toEqual(['', '2']);
  });

  it('leads to no key binding while a scene names a device of a deleted floor', async () => {
    await open(CreateTemplateComponent);
    await tap('Delete 2F', 'Delete');
    // Takes the old page's buttons out of the document, which tap searches as a whole.
    fixture.destroy();
    await open(AddSceneComponent);
    await tap('Next', 'Delete Leave', 'Delete', 'Next');
    expect(seen).toEqual(['engmode.missed_device', '/engmode/associate-scene']);
    expect(device('4')?.scenes).toEqual(['Back', 2, 3, 4, 5, 6]);
  });
});

it('leads from the scenes back to the gateways with "Prev", and past them with the back icon', async () => {
  await open(AddSceneComponent);
  // Both buttons can be tapped in one go, because the recorded navigation leaves the page open.
  await tap('Prev', 'Back');
  expect(seen).toEqual(['/engmode/improve-gateway-info', '/engmode/complete-device-info']);
});

it('keeps a name that was typed a moment before "Prev"', async () => {
  const page = await open(CompleteDeviceInfoComponent);
  const field = document.querySelector('input')!;
  field.value = 'Door panel';
  field.dispatchEvent(new Event('input'));
  // No settle before this: the 800 ms haven't passed, so the name is kept only because going back
  // stores first.
  page.onBack();
  expect(device('1')?.name).toBe('Door panel');
});

it('gives a new scene no id that an automation still runs', () => {
  const [leak] = engmode.toInstallAutoList;
  // The action is JSON within a string, so the scene's id has to be read out of that text. With 4
  // in use there, the next free id is 5.
  engmode.setToInstallAutoList([{ ...leak, action: '[{"type":"scene","id":"4"}]' }]);
  expect(engmode.generateSceneId()).toBe('5');
});

describe('the last step', () => {
  // Puts the service into the state of editing template "t1" and lets the cloud give this reply;
  // null stands for no usable answer. The spy is returned so that a test can swap the reply.
  const saving = (reply: object | null) => {
    const spy = vi.fn(() => Promise.resolve(reply));
    Object.assign(engmode, { configTpl: spy, onEditTpl: true, temId: 't1' });
    return spy;
  };

  it('frees a key with the second tap', async () => {
    await open(AssociateSceneComponent);
    await tap('Leave');
    expect(device('4')?.payload).toHaveProperty('2');
    await tap('Delete Leave');
    expect(device('4')?.payload).toEqual({ 1: { mode: 2, sceneId: 1 } });
  });

  it.each([
    [null, 'not_known'],
    [{ code: 547 }, 'config'],
  ])('keeps the work when the cloud answers %j', async (reply, told) => {
    saving(reply);
    await open(AssociateSceneComponent);
    await tap('Leave', 'Done');
    // Gives later timers their chance: even after twenty seconds there is one message, and the
    // draft is still there.
    await vi.advanceTimersByTimeAsync(20_000);
    expect(seen).toEqual([told]);
    expect(engmode.getTmpData()).toMatchObject({ temId: 't1', path: 'associate-scene' });
  });

  it('brings a new template to the cloud once, though the answer is lost', async () => {
    const kept: unknown[] = [];
    const ok = async (body: unknown) => ({ code: 200, body });
    Object.assign(engmode, {
      // The cloud takes the template but answers null. The copy keeps later changes to the content
      // from altering what the cloud holds, since the page must recognise its own work there.
      uploadTpl: async (_: string, content: object) => (kept.push(structuredClone(content)), null),
      getAllTplList: () => ok(kept.map((_, place) => ({ temId: `${place}`, name: 'Flat' }))),
      getTplData: (id: string) => ok({ content: kept[Number(id)] }),
    });
    await open(AssociateSceneComponent);
    await tap('Leave', 'Done');
    await vi.advanceTimersByTimeAsync(20_000);
    expect([kept.length, engmode.getTmpData(), seen]).toEqual([1, undefined, ['/engmode']]);
  });

  it('brings an edited template to the cloud once, though the app died before the answer', async () => {
    const kept: unknown[] = [];
    const ok = async (body: unknown) => ({ code: 200, body });
    Object.assign(engmode, {
      configTpl: (...[, , content]: object[]) => {
        // The third argument is the content. It is kept, but the promise never settles, as when
        // the app dies while waiting.
        kept.push(structuredClone(content));
        return new Promise(() => undefined);
      },
      onEditTpl: true,
      temId: 't1',
      getAllTplList: () => ok(kept.map((_, place) => ({ temId: `${place}`, name: 'Flat' }))),
      getTplData: (id: string) => ok({ content: kept[Number(id)] }),
    });
    // The first life sends the content; the second finds it in the list and must not send it
    // again.
    for (let lives = 0; lives < 2; lives++) {
      await open(AssociateSceneComponent);
      await tap('Done');
      fixture.destroy();
    }
    expect(kept.length).toBe(1);
  });

  it('ends the draft, and leads nowhere, when the yes comes after the page was left', async () => {
    let answer!: (reply: object) => void;
    saving(null).mockReturnValue(new Promise((resolve) => (answer = resolve)));
    const page = await open(AssociateSceneComponent);
    await tap('Leave', 'Done');
    // The page is left while the request is still open, and only then does the cloud agree. The
    // draft must go, but a page that is no longer shown may not navigate.
    page.ionViewWillLeave();
    answer({ code: 200 });
    await settle();
    expect([engmode.getTmpData(), seen]).toEqual([undefined, []]);
  });
});

it('gives a powerline panel a child, and a channel its key', async () => {
  const [room] = engmode.getToInstallRooms();
  // The room is left with a single device, turned into an eight-gang panel, so the taps below
  // can't meet another one.
  const panel = { ...room.devices![1], type: 'PLC_Switch_8gang' } as unknown as TemplateDevice;
  engmode.setToInstallRooms([{ ...room, devices: [panel] }]);
  await open(CompleteDeviceInfoComponent);
  await tap('PLC Switch 8 Gang', '窗帘', '窗帘1');
  expect(seen).toEqual(['/engmode/plc-key-binding']);

  fixture.destroy();
  fixture = createPage(PlcKeyBindingComponent);
  await settle();
  await tap('Select Key', 'Key 3', 'Confirm');
  expect(document.querySelector('.row-value')?.textContent.trim()).toBe('key3');
});
