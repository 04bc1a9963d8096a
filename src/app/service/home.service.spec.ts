import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { HttpApiService } from './api/http-api.service';
import { EventBusService } from './event/event-bus.service';
import { FileService } from './file.service';
import { HomeService } from './home.service';
import { TextService } from './text.service';

describe('the home service', () => {
  let home: HomeService;

  beforeEach(() => {
    simulatedPhone().kind = 'android';
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    TestBed.configureTestingModule({
      providers: [
        { provide: HttpApiService, useValue: {} },
        { provide: TextService, useValue: { table: () => ({}) } },
      ],
    });
    home = TestBed.inject(HomeService);
  });

  it('passes on once what a lock asks, however many locks there are', async () => {
    const asked: unknown[] = [];
    TestBed.inject(EventBusService).subscribe('remote_unlock_event', (lock) => asked.push(lock));
    for (const id of ['1', '2']) home.addDevice({ id, type: 'Lock_M137' });

    await vi.waitFor(() => {
      simulatedPhone().emit('RemoteUnlockRequestOnReceive', { devId: 'door', seconds: 30 });
      expect(asked).toEqual([{ iotId: 'door', seconds: 30 }]);
    });
  });

  it('hands the widgets the gateway that it knows, else the given one', () => {
    const share = vi.spyOn(TestBed.inject(FileService), 'saveDataToWidget');
    home.saveDataToWidget('a', 'GW1');
    home.setGatewayInfo({ id: 'GW2', type: 'Gateway_COO' });
    home.saveDataToWidget('a', 'GW1');

    expect(share.mock.calls.map(([{ gwSerialNo }]) => gwSerialNo)).toEqual(['GW1', 'GW2']);
  });

  it('leaves the widgets the login that they have renewed', async () => {
    const files = TestBed.inject(FileService);
    files.saveDataToWidget({ token: 'w', refreshToken: 'rw' });
    home.saveDataToWidget('a');
    const share = { homeId: 'a', token: 'w', refreshToken: 'rw' };
    expect(await files.loadWidgetSharedData()).toMatchObject(share);
  });
});
