import { TestBed } from '@angular/core/testing';
import { environment } from '../../environments/environment';
import { simulatedPhone } from '../platform/simulated/phone';
import { AnalysisService, EVENT_ID } from './analysis.service';
import { LogService } from './log.service';

describe('usage analytics', () => {
  const phone = simulatedPhone();
  const device = { deviceId: 'vl1', type: 'Lock_K481', panel: 'logs', password: 'secret' };

  it('sends the fields of the event, and no others', async () => {
    phone.kind = 'ios';
    const log = vi.spyOn(TestBed.inject(LogService), 'log');
    const service = TestBed.inject(AnalysisService);
    service.init();
    service.onEvent(EVENT_ID.PANEL_VIEW, device);
    await vi.dynamicImportSettled();
    const fields = { deviceId: 'vl1', type: 'Lock_K481', panel: 'logs' };
    expect(phone.done).toEqual([
      ['analytics.init', { appKey: environment.umAppKey_ios, channel: 'pgy' }],
      ['analytics.event', { id: 'panelView', fields }],
    ]);
    expect(JSON.stringify(log.mock.calls)).not.toMatch(/secret|0000/);
  });

  it('sends nothing from a browser', async () => {
    TestBed.inject(AnalysisService).onEvent(EVENT_ID.PANEL_VIEW, device);
    await vi.dynamicImportSettled();
    expect(phone.done).toEqual([]);
  });
});
