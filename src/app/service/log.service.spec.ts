import { TestBed } from '@angular/core/testing';
import { environment } from '../../environments/environment';
import { simulatedPhone } from '../platform/simulated/phone';
import { LogService } from './log.service';

describe('the log', () => {
  const settings = environment as { production: boolean };
  const record = { id: 1 };
  let log: LogService;

  beforeEach(() => {
    log = TestBed.inject(LogService);
    vi.setSystemTime(new Date(2026, 0, 2, 9, 5, 7, 8));
    vi.spyOn(console, 'warn').mockReturnValue();
  });
  afterEach(() => (settings.production = false));

  it('adds nothing in a plain browser', () => {
    settings.production = true;
    log.warn('ready', record);
    expect(console.warn).toHaveBeenCalledExactlyOnceWith('ready', record);
  });

  it('tells the time on a phone, and in a published app the version as soon as it is known', async () => {
    const time = `${new Date().toLocaleTimeString()}:8`;
    simulatedPhone().kind = 'ios';
    log.warn('ready');
    settings.production = true;
    log.warn();
    log.init();
    await vi.dynamicImportSettled();
    log.warn('ready', record);

    expect(vi.mocked(console.warn).mock.calls).toEqual([
      [time, 'ready'],
      [`- ${time}`],
      [`1.0.0-1 ${time}`, 'ready', record],
    ]);
  });
});
