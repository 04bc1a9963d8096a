/*
 * Mounts the star with a given list of favourites, taps it once and compares its state before and
 * after with the favourites that remain. The cloud is played by `TestHome`, while the user's
 * settings are the real service, so the tap runs through the component and the services behind it.
 * Both kinds of toast write to `told`, which shows how each tap ended.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { TestHome } from '../../../test-home';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import type { FavouriteDevice } from '../../service/model/user-settings';
import { UserInfoService } from '../../service/user/user-info.service';
import { CollectionComponent } from './collection.component';

describe('the star of a panel', () => {
  let at: TestHome;
  let user: UserInfoService;
  let told: string[];

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    user = TestBed.inject(UserInfoService);
    // Answers with the settings that the app holds at the time of the call.
    at.cloud['getRawDataService'] = () => at.reply(() => ({ info: user.getUserSetting() }));
    const toast = TestBed.inject(CustomToastService);
    told = [];
    vi.spyOn(toast, 'showCommonDeviceToast').mockImplementation((action) => told.push(action));
    vi.spyOn(toast, 'showErrorToast').mockImplementation((code) => told.push(String(code)));
    // With `true` here, a tap would end before anything is asked of the cloud.
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'showOfflineMessage').mockReturnValue(false);
  });

  /** The star before and after a tap, and the favourites then. */
  const tap = async (favourites: (number | null)[], inputs: object) => {
    const commonDevice = favourites.map((switchIndex) => ({ deviceId: 'd1', switchIndex }));
    user.setUserSettingByKey('commonDevice', commonDevice as FavouriteDevice[], true);
    const fixture = TestBed.createComponent(CollectionComponent);
    for (const [name, value] of Object.entries({ deviceId: 'd1', ...inputs })) {
      fixture.componentRef.setInput(name, value);
    }
    // The inputs must be set by now: `deviceId` is required, and reading it unset throws.
    fixture.detectChanges();
    const button = (fixture.nativeElement as HTMLElement).querySelector('button')!;
    const isFilled = () => button.ariaPressed === 'true';
    const before = isFilled();
    button.click();
    // Lets the promises and timers that are already due run, so that the reply has arrived before
    // the star is read again.
    await vi.advanceTimersByTimeAsync(0);
    fixture.detectChanges();
    return [before, isFilled(), user.getCommonDevice().map(({ switchIndex }) => switchIndex)];
  };

  // Each row gives the channels among the favourites, the panel's inputs, and then the star
  // before, the star after and the channels left. With `[1, null]` and no channel, null fills the
  // star as the whole device, and removing that takes channel 1 along, which leaves `[]`.
  it.each<[string, (number | null)[], object, unknown[]]>([
    ['adds a channel', [1], { switchIndex: 2 }, [false, true, [1, 2]]],
    ['removes a channel', [1, 2], { switchIndex: '2' }, [true, false, [1]]],
    ['adds a whole device', [], {}, [false, true, [0]]],
    ['removes all of a device', [1, null], {}, [true, false, []]],
    [
      'removes a whole device on the panel of a channel',
      [0],
      { switchIndex: 2 },
      [true, false, []],
    ],
    ['adds a motor as a whole', [], { switchIndex: 1, type: 'CurtainMotor' }, [false, true, [0]]],
  ])('%s', async (_, favourites, inputs, expected) => {
    expect(await tap(favourites, inputs)).toEqual(expected);
    expect(told).toEqual([expected[0] ? 'remove' : 'set']);
  });

  it.each([
    ['refuses', () => of({ code: 500, body: null })],
    ['does not answer', () => throwError(() => new Error('timeout'))],
  ])('stays as it was when the cloud %s', async (_, answer) => {
    // A reply with another code than 200 and a failed request must end alike: one error toast, and
    // no star filled in advance.
    at.cloud['setRawDataService'] = answer;
    expect(await tap([], {})).toEqual([false, false, []]);
    expect(told).toEqual(['2009']);
  });
});
