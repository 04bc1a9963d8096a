/*
 * Runs the panel of a free-location switch against a simulated home, with fake timers and a
 * stubbed command service. The tests look at what the page leaves behind: the ids it asked, the
 * toast text now showing, and how often it read the bindings from the cloud. These are shared
 * variables that beforeEach resets, and a test sets the bindings before it enters the page, since
 * entering is what reads them.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { BleFreeSwitchComponent } from './bleFree-switch.component';

describe('the panel of a free-location switch', () => {
  let at: TestHome;
  let page: BleFreeSwitchComponent;
  let asked: string[];
  let notice: string | undefined;
  let reads: number;
  let bound: Record<string, { deviceId: string; deviceElement: number }[]>;

  beforeEach(() => {
    vi.useFakeTimers();
    // The id is filled in once the home is open, and must be there before createPage is given
    // these parameters.
    const params = { deviceId: '', switchIndex: '1' };
    [asked, notice, reads, bound] = [[], undefined, 0, {}];
    const getBleSwitchBindInfo = (id: string) => asked.push(id);
    TestBed.configureTestingModule({
      providers: [{ provide: CmdApiService, useValue: { getBleSwitchBindInfo } }],
    });
    at = new TestHome().open();
    params.deviceId = at.idOf('Bed switch');
    const toast = TestBed.inject(CustomToastService);
    vi.spyOn(toast, 'showWaitToast').mockImplementation((text) => (notice = text));
    vi.spyOn(toast, 'hideToast').mockImplementation(() => (notice = undefined));
    // The reply takes the bindings through a function, so a test can replace them after this stub
    // is in place.
    at.cloud['getBleFreeLocationBindDevices'] = () => {
      reads++;
      return at.reply(() => bound);
    };
    page = createPage(BleFreeSwitchComponent, params).componentInstance;
  });

  it('names what each key works, as far as the home has it', () => {
    const channel = (name: string, deviceElement = 1) => ({
      deviceId: name === 'gone' ? name : at.idOf(name),
      deviceElement,
    });
    // Entering the page again makes it read the new keys, so one page serves several sets of
    // bindings.
    const names = (keys: typeof bound) => {
      bound = keys;
      page.ionViewWillEnter();
      return page.deviceInfo().map((key) => key && `${key.room} ${key.name}`);
    };
    const both = [channel('Play lights', 2), channel('gone'), channel('Desk lamp')];
    const [room] = names({ 2: [channel('Desk lamp')] })[1]!.split(' Desk lamp');
    // The unknown channel drops out of the middle. The first name has its room put before it by
    // the helper above, the later one carries its room within the name itself.
    expect(names({ 2: both })).toEqual([undefined, `${room} Star light,${room} Desk lamp`]);
    // Key 1 comes out undefined although its second channel is known: the page goes by the first
    // channel in the list. An empty list gives the same.
    expect(names({ 1: [channel('gone'), channel('Desk lamp')], 2: [] })).toEqual([
      undefined,
      undefined,
    ]);
  });

  it('calls no key free because the cloud can’t be asked', () => {
    bound = { 1: [{ deviceId: at.idOf('Desk lamp'), deviceElement: 1 }] };
    page.ionViewWillEnter();
    at.cloud['getBleFreeLocationBindDevices'] = () => of(null);
    page.ionViewWillEnter();
    expect(page.deviceInfo()[0]?.name).toBe('Desk lamp');
  });

  it('asks the cloud once when it opens, and again when a wall switch has other tasks', () => {
    const wallSwitch = at.idOf('Desk lamp');
    bound = { 1: [{ deviceId: wallSwitch, deviceElement: 1 }] };
    page.ionViewWillEnter();
    expect(reads).toBe(1);
    // A report with a status is mere switching, which leaves the bindings as they are, so no read
    // follows. The change below carries no status and does cause one.
    at.sim.operate(wallSwitch, { status: { 1: 1 } });
    vi.advanceTimersByTime(500);
    expect(reads).toBe(1);
    at.sim.change(wallSwitch, { alive: 1 });
    vi.advanceTimersByTime(500);
    expect(reads).toBe(2);
  });

  it('asks the wall switches one by one, and the cloud at the end', () => {
    page.ionViewWillEnter();
    page.refreshBindDevice();
    // Step 0 is taken before time moves. Each later one is a tick of 2000 ms: three ask a switch,
    // and the fourth only hides the toast.
    const steps = [0, 1, 2, 3, 4].map((index) => {
      if (index) vi.advanceTimersByTime(2000);
      return [notice, asked.length, reads];
    });
    expect(steps).toEqual([
      ['0 / 3', 0, 1],
      ['1 / 3', 1, 1],
      ['2 / 3', 2, 1],
      ['3 / 3', 3, 1],
      [undefined, 3, 1],
    ]);
    // The fifth tick ends the round and reads the cloud, which makes two reads with the one on
    // entering.
    vi.advanceTimersByTime(2000);
    expect([notice, reads]).toEqual([undefined, 2]);
  });

  it('stops asking when the page is left', () => {
    page.ionViewWillEnter();
    page.refreshBindDevice();
    vi.advanceTimersByTime(2000);
    page.ionViewWillLeave();
    expect(notice).toBeUndefined();
    // Ten more ticks would fit in here, so a timer that outlived the page would show up in the
    // counts.
    vi.advanceTimersByTime(20_000);
    expect([notice, asked.length, reads]).toEqual([undefined, 1, 1]);
  });
});
