import type { PhoneKind } from '../phone';
import type { MeshFaults } from './mesh-device';

/** What the simulated phone is like just now. Tests and curious developers change it from outside. */
export interface PhoneState {
  uuid: string;
  language: string;
  /** "none" is a phone without any connection. */
  connection: 'wifi' | 'cellular' | 'none';
  /** False on a network that leads nowhere, such as a gateway's hotspot. */
  internet: boolean;
  /** Address of the Wi-Fi's router; on a gateway's hotspot that is the gateway. */
  router: string;
  /** The name of the Wi-Fi that the phone is on: one of `networks.ts`. */
  ssid: string;
  /** Android's location service. */
  location: boolean;
  /** The lock that has opened its hotspot: one of the home's, or "" for one that was just bought. */
  lockSerial: string;
  statusBarHeight: number;
  /** The installed app's version and build. */
  appVersion: string;
  /** In what a package that the app downloads differs from the installed one. */
  downloadedPackage: { packageId?: string; signers?: string[] };
  bluetooth: boolean;
  /** False when the phone has been carried away from the devices in `radio.ts`. */
  devicesInReach: boolean;
  mesh: MeshFaults;
  /** What the phone recognises its owner by, if it can; a photo could pass for a "weak face". */
  biometrics: 'finger' | 'face' | 'weak face' | 'not enrolled' | 'not supported';
  /** Who uses WeChat here: "alex" is the demo user, "" a newcomer of this phone's own, null without WeChat. */
  wechatUser: string | null;
  /** What is held before the camera. */
  qrCode: string;
  /** Nothing more can be written or downloaded. */
  storageFull: boolean;
  /** False in a build without the plug-in of the push service. */
  pushPlugin: boolean;
  /** False in a build without the plug-in of the Tuya platform. */
  tuyaPlugin: boolean;
  /** How that platform's locks differ from a sound one that is shut, by their `iotId`. */
  tuyaLocks: Partial<Record<string, TuyaLockState>>;
  /** The permissions that the app holds. */
  permissions: string[];
  /** What the user says when the phone asks, by question; "yes" to all others. */
  answers: Partial<Record<string, Answer>>;
}

export interface TuyaLockState {
  battery?: number | string;
  isOnline?: boolean;
  /** True while the door is open; with null, the lock doesn't tell. */
  doorState?: boolean | null;
  /** It has left the platform; or whatever it is told fails, or gets no answer; or it takes no more temporary passwords. */
  fault?: 'unbound' | 'refusing' | 'silent' | 'full';
}

/** "never" is for good: a permission isn't asked for again, a finger is not recognised however often it tries. */
export type Answer = 'yes' | 'no' | 'never';

export const HOME_NETWORK = 'Maple Street';

/** What opens the app waits until the app asks for it. */
const OPENING = ['openUrl', 'openPush'];

type Receiver = (data: never) => void;

/**
 * The phone in the browser: `?phone=android` or `?phone=ios` in the address chooses it for the session.
 * It is `window.phone`: `phone.emit('resume')`, `phone.change({ connection: 'none' })`.
 * The simulated plug-ins beside this file listen to it, read its state, and tell it what the app did.
 */
export class SimulatedPhone {
  readonly state: PhoneState;
  /** What the app asked the phone to do, in order: `['vibrate', { duration: 100 }]`. */
  readonly done: [what: string, how: unknown][] = [];
  private readonly receivers = new Map<string, Set<Receiver>>();
  private readonly waiting = new Map<string, unknown>();

  /** Capacitor keeps hold of this record, and asks it at any time. */
  readonly platform: { name: PhoneKind };

  constructor() {
    const asked = new URLSearchParams(location.search).get('phone');
    const kind = asked ?? sessionStorage.getItem('phone') ?? '';
    sessionStorage.setItem('phone', kind);
    this.platform = { name: kind === 'android' || kind === 'ios' ? kind : 'web' };

    const stored = sessionStorage.getItem('phone.state');
    this.state = {
      uuid: Math.random().toString(16).slice(2).padEnd(16, '0').slice(0, 16),
      language: navigator.language,
      connection: 'wifi',
      internet: true,
      router: '127.0.0.1',
      ssid: HOME_NETWORK,
      location: true,
      lockSerial: '',
      statusBarHeight: kind === 'ios' ? 44 : 24,
      appVersion: '1.0.0-1',
      downloadedPackage: {},
      bluetooth: true,
      devicesInReach: true,
      mesh: {},
      biometrics: kind === 'ios' ? 'face' : 'finger',
      wechatUser: '',
      qrCode: '',
      storageFull: false,
      pushPlugin: true,
      tuyaPlugin: true,
      tuyaLocks: {},
      permissions: ['notifications'],
      answers: {},
      ...(stored ? (JSON.parse(stored) as Partial<PhoneState>) : {}),
    };
    this.change({});
  }

  get kind(): PhoneKind {
    return this.platform.name;
  }

  /** For unit tests; a page takes its kind from the address. */
  set kind(kind: PhoneKind) {
    this.platform.name = kind;
  }

  on(event: string, receiver: Receiver): () => void {
    const receivers = this.receivers.get(event) ?? new Set();
    this.receivers.set(event, receivers.add(receiver));
    if (this.waiting.has(event)) {
      receiver(this.waiting.get(event) as never);
      this.waiting.delete(event);
    }
    return () => receivers.delete(receiver);
  }

  /** Something happens on the phone: "resume", "pause", "backButton", "openUrl", "push" … */
  emit(event: string, data?: unknown): void {
    const receivers = [...(this.receivers.get(event) ?? [])];
    if (!receivers.length && OPENING.includes(event)) this.waiting.set(event, data);
    for (const receiver of receivers) receiver(data as never);
  }

  /** Changes the phone's state, also for the next pages of this session. */
  change(change: Partial<PhoneState>): void {
    Object.assign(this.state, change);
    sessionStorage.setItem('phone.state', JSON.stringify(this.state));
    this.emit('change', this.state);
  }

  /** The phone asks its user something. */
  ask(question: string): Answer {
    this.do('ask', question);
    return this.state.answers[question] ?? 'yes';
  }

  /** The app asks the phone to do something. */
  do(what: string, how?: unknown): void {
    this.done.push([what, how]);
  }
}

declare global {
  interface Window {
    phone?: SimulatedPhone;
    CapacitorCustomPlatform?: { name: string };
  }
}

/** The simulated phone, for the simulated plug-ins. */
export const simulatedPhone = (): SimulatedPhone => (window.phone ??= new SimulatedPhone());
