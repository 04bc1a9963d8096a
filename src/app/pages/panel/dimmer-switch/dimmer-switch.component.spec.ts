/*
 * Sets channel 2 of a simulated dimmer to brightness 30, once with work mode 1 and once with 0,
 * and compares what was sent, which toasts appeared and whether the setter returned something
 * truthy. The device API is replaced by a recorder, so a refused setting shows as an empty list.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { DimmerSwitchComponent } from './dimmer-switch.component';

it.each([
  ['dims a lamp that can be dimmed', 1, [{ lightLevel: { 2: 30 } }], []],
  ['tells why another can not', 0, [], ['Open Smart Light Mode']],
])('a dimmer %s', (_, workMode, expected, notices) => {
  vi.useFakeTimers();
  const sent: object[] = [];
  const controlDevicePayload = (_id: string, _type: string, payload: object) => sent.push(payload);
  const params = { deviceId: '', switchIndex: '2' };
  TestBed.configureTestingModule({
    providers: [{ provide: CmdApiService, useValue: { controlDevicePayload } }],
  });
  const at = new TestHome();
  params.deviceId = at.idOf('Study lights');
  at.sim.change(params.deviceId, { payload: { workMode: { 2: workMode } } });
  at.open();
  const told: (string | undefined)[] = [];
  // Editing is allowed in both rows, so that the work mode alone decides between them.
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'canDeviceEdit').mockReturnValue(true);
  vi.spyOn(TestBed.inject(CustomToastService), 'showToast').mockImplementation(
    ({ message }) => message && told.push(message),
  );

  const page = createPage(DimmerSwitchComponent, params).componentInstance;
  page.ionViewWillEnter();
  const isSet = page.lightLevel.set(30);
  // A notice and a successful setting exclude each other: one expected toast makes the last value
  // false.
  expect([sent, told, !!isSet]).toEqual([expected, notices, !notices.length]);
});
