/** What the simulated phone is like just now. Tests and curious developers change it from outside. */
export interface PhoneState {
  language: string;
  /** "none" is a phone without any connection. */
  connection: 'wifi' | 'cellular' | 'none';
  /** False on a network that leads nowhere, such as a gateway's hotspot. */
  internet: boolean;
  /** Address of the Wi-Fi's router; on a gateway's hotspot that is the gateway. */
  router: string;
  statusBarHeight: number;
}

type Receiver = (data: never) => void;

/**
 * The phone in the browser: `?phone=android` or `?phone=ios` in the address chooses it for the session.
 * It is `window.phone`: `phone.emit('resume')`, `phone.change({ connection: 'none' })`.
 * The simulated plug-ins beside this file listen to it and read its state.
 */
export class SimulatedPhone {
  readonly state: PhoneState;
  private readonly receivers = new Map<string, Set<Receiver>>();

  constructor(readonly kind: 'android' | 'ios' | 'web') {
    const stored = sessionStorage.getItem('phone.state');
    this.state = {
      language: navigator.language,
      connection: 'wifi',
      internet: true,
      router: '127.0.0.1',
      statusBarHeight: kind === 'ios' ? 44 : 24,
      ...(stored ? (JSON.parse(stored) as Partial<PhoneState>) : {}),
    };
  }

  on(event: string, receiver: Receiver): () => void {
    const receivers = this.receivers.get(event) ?? new Set();
    this.receivers.set(event, receivers.add(receiver));
    return () => receivers.delete(receiver);
  }

  /** Something happens on the phone: "resume", "pause", "backButton", "openUrl", "push" … */
  emit(event: string, data?: unknown): void {
    for (const receiver of [...(this.receivers.get(event) ?? [])]) receiver(data as never);
  }

  /** Changes the phone's state, also for the next pages of this session. */
  change(change: Partial<PhoneState>): void {
    Object.assign(this.state, change);
    sessionStorage.setItem('phone.state', JSON.stringify(this.state));
    this.emit('change', this.state);
  }
}

declare global {
  interface Window {
    phone?: SimulatedPhone;
    CapacitorCustomPlatform?: { name: string };
  }
}

/** The simulated phone, for the simulated plug-ins. */
export const simulatedPhone = (): SimulatedPhone => (window.phone ??= new SimulatedPhone('web'));
