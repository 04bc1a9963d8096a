/*
 * Checks that a touch panel acting as the home's gateway gets no row of its own among the devices
 * of the signal tree. The simulated home loses its main gateway, the page is entered with the
 * panel and a lamp as devices, and the rows are read once the waiting time has passed.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import type { DeviceRecord } from '../../../service/model/device';
import { SignalQualityDetectionComponent } from './signal-quality-detection.component';

it('draws a touch panel that leads the home at the root only', async () => {
  // Must come before the page is entered, or its ten seconds would be real ones.
  vi.useFakeTimers();
  const at = new TestHome();
  const hub = at.sim.mainGateway!;
  at.sim.removeDevice(hub);
  const panel = at.idOf('Hall panel');
  at.open().connect();
  // Without this the test would prove nothing: the panel has to be the gateway for its id to be
  // the root.
  expect(at.home.getGatewayInfo()?.id).toBe(panel);

  const engmode = TestBed.inject(EngmodeService);
  engmode.setIsTrial(true);
  const lamp = { id: 'lamp', type: 'Switch_1gang', name: 'Lamp', alive: 1 } as DeviceRecord;
  // Alive, named and of a type that the page doesn't filter, so only the comparison with the
  // root's id can keep it out.
  const own = { id: panel, type: 'TouchPanelGateway', name: 'Hall panel', alive: 1 } as const;
  vi.spyOn(engmode, 'getDevices').mockReturnValue([own, lamp]);
  vi.spyOn(TestBed.inject(CustomToastService), 'showToast').mockReturnValue();
  const fixture = createPage(SignalQualityDetectionComponent);
  fixture.componentInstance.ionViewWillEnter();
  await vi.advanceTimersByTimeAsync(10_000);
  fixture.detectChanges();
  const rows = [...document.querySelectorAll('signal-device')].map((it) => it.textContent);
  expect(rows).toEqual([expect.stringContaining('Lamp')]);
  vi.useRealTimers();
});
