import type { Payload } from '../home/records.ts';
import type { SimHome } from '../home/sim-home.ts';
import { APPLIANCES, keyIn } from './catalogue.ts';

/** Somebody finds the old remote, and presses its key. */
const PRESSED_AFTER = 1500;
const NOTHING_SEEN = '17';

export interface Appliance {
  isOn: boolean;
  /** The last key that it has taken. */
  key?: string;
  /** Of what has a screen. */
  channel?: number;
  volume?: number;
  isMuted?: boolean;
}

/** An infrared hub, and the appliances within its sight. None of them tells anybody what it does. */
export class InfraredHub {
  readonly appliances: Record<keyof typeof APPLIANCES, Appliance> = {
    tv: { isOn: false, channel: 1, volume: 12 },
    setbox: { isOn: false, channel: 1, volume: 12 },
    internet_box: { isOn: false, volume: 12 },
    a_c: { isOn: false },
    fan: { isOn: false },
    second_a_c: { isOn: true },
  };
  /** The learned code that it has sent last. */
  selfcode?: string;
  /** The lower ids are those of the demo home's keys. */
  private lastId = 100;

  constructor(
    private readonly home: SimHome,
    private readonly id: string,
  ) {}

  /** The library's codes need the activation code. */
  send({ code, selfcode }: Payload): void {
    if (selfcode) this.selfcode = String(selfcode);
    if (!code || !this.home.device(this.id)?.payload?.Key) return;
    for (const [name, appliance] of Object.entries(this.appliances)) {
      const key = keyIn(String(code), APPLIANCES[name as keyof typeof APPLIANCES]);
      if (key) press(appliance, key);
    }
  }

  /** @param tell how a learning has ended */
  configure({ key, learn }: Payload, tell: (result: Payload) => void): void {
    if (this.home.device(this.id)?.alive === 0) return;
    if (key) this.home.change(this.id, { payload: { Key: key } });
    if (!learn) return;
    const window = Number(learn) * 1000;
    const isPressed = window > PRESSED_AFTER && !this.home.faults.nobodyPresses;
    const end = () => tell(isPressed ? { Id: String(++this.lastId) } : { Status: NOTHING_SEEN });
    this.home.clock.after(isPressed ? PRESSED_AFTER : window, end, `learn ${this.id}`);
  }

  toJSON(): object {
    return { ...this.appliances, selfcode: this.selfcode };
  }
}

function press(appliance: Appliance, key: string): void {
  // An air conditioner that is told a whole state runs.
  const isState = key === 'on' || /^\w_s\d_/.test(key);
  if (key === 'power') appliance.isOn = !appliance.isOn;
  else if (key === 'off' || isState) appliance.isOn = isState;
  else if (!appliance.isOn) return;
  appliance.key = key;

  const { channel, volume } = appliance;
  const step = key.endsWith('+') ? 1 : -1;
  if (channel && /^[1-9]$/.test(key)) appliance.channel = Number(key);
  if (channel && /^ch[+-]$/.test(key)) appliance.channel = ((channel + step + 8) % 9) + 1;
  if (volume === undefined) return;
  if (key === 'mute') appliance.isMuted = !appliance.isMuted;
  if (/^vol[+-]$/.test(key)) {
    Object.assign(appliance, { volume: Math.min(30, Math.max(0, volume + step)), isMuted: false });
  }
}
