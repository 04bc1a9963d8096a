/*
 * Checks how the home follows live reports, by acting on a simulated home and looking at what the
 * app then holds and tells. A test changes the simulator, lets the fake timers run so that the
 * reports arrive, and reads the messages gathered in at.heard and the records in at.home. The
 * first test measures the merged records against a fresh load, the others what is told and kept of
 * single devices.
 */
import { newDevice } from '../../../../simulator/home/device-kinds';
import { TestHome } from '../../../test-home';

describe('the live home', () => {
  let at: TestHome;

  beforeEach(() => {
    // Must come before the home opens, so that timers set while it opens are fake ones too.
    vi.useFakeTimers();
    at = new TestHome().open();
  });

  // Runs what is pending before it reads, so it belongs after the change to the simulator. A
  // message becomes "action id", with its own id or else that of its device; "update_home" has
  // neither, and trim takes off the space left behind.
  const told = () => {
    vi.runAllTimers();
    return at.heard.map(({ action, id, device }) => `${action} ${id ?? device?.id ?? ''}`.trim());
  };

  it('says of every device what a fresh load would say, whatever has happened', () => {
    const { sim, home, updates } = at;
    // Or energy would be used between the report and the load.
    sim.readMeter = () => undefined;
    for (const { id, payload } of sim.devices()) {
      sim.setOnline(id, false);
      sim.setOnline(id, true);
      sim.operate(id, payload?.support ? { AirCondition: { fanMode: 3 } } : { status: { 1: 1 } });
      sim.reportState(id);
      vi.runAllTimers();
    }
    // The connectivity manager keeps the state of the main gateway.
    const [, ...live] = home.getDevices();
    // Has to come after live was read, or both lists would show the result of the load.
    updates.getThingShadowByHttp();
    const [, ...loaded] = home.getDevices();

    // Two empty lists would be equal as well, so the home has to be a full one.
    expect(live.length).toBeGreaterThan(90);
    expect(live).toEqual(loaded);
  });

  it('loses a device, with all its parts', () => {
    const [lamp, climate] = [at.idOf('Reading lamp'), at.idOf('Bedroom climate')];
    at.sim.removeDevice(lamp);
    at.sim.removeDevice(climate);

    // The climate is held as two entries with one id, and its removal is told once for each.
    const gone = `delete_device ${climate}`;
    expect(told()).toEqual([`delete_device ${lamp}`, gone, gone]);
    expect(at.home.getDeviceById(climate)).toBeUndefined();
  });

  it('gets a device, but none of which only a state is known', () => {
    const hub = at.sim.mainGateway!;
    // Has no type, and updateDevice adds an unknown device only when its report names one.
    at.sim.addDevice(hub, { id: 'nameless', alive: 1 });
    at.sim.addDevice(hub, newDevice('new', 'Switch_2gang'));

    expect(told()).toEqual(['add_device new']);
    expect(at.heard[0].device?.icon).toBe('Switch_2gang');
    expect(at.home.getDeviceById('new')?.payload?.status).toEqual({ 1: 0, 2: 0 });
  });

  it('hears of Bluetooth devices through a smart socket, and holds none of which only a state is known', () => {
    const socket = at.idOf('Night light socket');
    const lamp = at.idOf('Desk lamp');
    at.sim.operate(lamp, { status: { 1: 1 } });
    // An update is told whether or not the device is held, hence "update_device strange" below
    // although nothing is kept. followSocket sends "update_home" after each report.
    at.sim.tell({ serial: socket, changed: { mac: 'strange', payload: { status: { 1: 1 } } } });

    expect(told()).toEqual([
      `update_device ${lamp}`,
      'update_home',
      'update_device strange',
      'update_home',
    ]);
    expect(at.home.getDeviceById('strange')).toBeUndefined();
  });

  it('knows through which socket a new Bluetooth device is reached, also when its record doesn’t say so', () => {
    const socket = at.idOf('Night light socket');
    at.sim.addDevice(socket, newDevice('new', 'BlemeshSwitch_1gang'));
    // Names no gateway, so followSocket puts in the serial of the socket that sent the report.
    at.sim.tell({ serial: socket, changed: { mac: 'bare', type: 'BlemeshSwitch_1gang' } });
    vi.runAllTimers();
    expect(at.home.getDeviceById('new')).toMatchObject({
      type: 'BlemeshSwitch_1gang',
      gateway: socket,
    });
    expect(at.home.getDeviceById('bare')?.gateway).toBe(socket);

    // Cuts the stored record down to its type, so that the load can learn the gateway only from
    // the thing under which the record stands.
    at.sim.things[socket].devices!['new'] = { reported: { type: 'BlemeshSwitch_1gang' } };
    at.updates.getThingShadowByHttp();
    expect(at.home.getDeviceById('new')?.gateway).toBe(socket);
  });

  it('takes the lights of a touch panel offline with the panel', () => {
    const panel = at.idOf('Bedroom panel');
    at.sim.setOnline(panel, false);

    // The panel's own entry changes without a message; the one update comes from its light, which
    // has the same id.
    expect(told()).toEqual([`update_device ${panel}`]);
    const entries = at.home.getDevices().filter(({ id }) => id === panel);
    expect(entries.map(({ type, alive }) => [type, alive])).toEqual([
      ['TouchPanelGateway', 0],
      ['VeltaSwitch_2gang', 0],
    ]);
  });

  it('knows only the sub-gateways that the hub tells last', () => {
    const serial = at.sim.mainGateway!;
    const upstairs = { id: 'up', type: 'SubGateway_COO', masterconnect: 1 };
    at.sim.tell({ serial, reported: { subgateway: { up: upstairs, down: null } } });

    expect(told()).toEqual([]);
    expect(at.home.getSubGateway()).toEqual({ up: upstairs });
  });

  it('knows which sirens sound', () => {
    at.sim.operate(at.idOf('Siren'), { startwarning: 1 });
    // One second only: unlike told, this leaves later timers pending.
    vi.advanceTimersByTime(1000);
    expect(at.home.getAudibleInAlarm()).toHaveLength(1);
  });
});
