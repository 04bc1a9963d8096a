import type { AppMessage } from '../helper/message.service';
import type { NetStatus } from '../model/net-status';

/**
 * The app's own topics on the event bus, with what each carries. Subsystems add their topics here.
 * `void` stands for a topic without payload.
 */
export interface AppEvents {
  /** The first page may start its work: versions, analytics, push. */
  app_ready: void;
  app_version_check: { need: boolean; force: boolean };
  /** The secure keyboard is asked for, or sent away. */
  keyboard_event: {
    action: 'show' | 'hide';
    message?: { value?: string; position?: number; isWifiKey?: boolean };
  };
  /** What is typed on the secure keyboard: the whole text, and its parts before and after the caret. */
  keyboard_value_change: { value: string; slice: [string, string] };
  /** The secure keyboard's return key. The page closes the keyboard. */
  keyboard_enter_press: true;
  /** A lock is to be opened; the root shows its page after the second-password gate. */
  lock_panel_clicked: {
    data: Record<string, unknown>;
    from: 'equip-card' | 'all-equipment' | 'room-equipment' | 'link';
    roomId?: string;
    /** Opens what is no page of the app, in place of one. */
    open?: () => void;
  };
  /** A lock has confirmed a new key. */
  keyAdded: void;
  /** The cloud's reply to a sign-in or a registration, whatever it says. */
  USER_LOGIN: unknown;
  USER_REGISTER: unknown;
  /** A login has ended. Whoever holds something of its user drops it now. */
  signed_out: void;
  /** Another home is the current one now, or none. */
  home_changed: void;
  /** A lock of the Tuya platform asks to be opened from afar, and waits so many seconds. */
  remote_unlock_event: { iotId: string; seconds: number };
  /** The code of a touch panel was scanned while a template is being installed. */
  engmode_scan_success: { qrcode: string };
  /** Every change notice, after the subscribers of the message stream have had it. */
  updateGlobal: AppMessage;

  // The transport in use: how far it is (`NetStatus`), and by which road it has connected.
  CmdNetConnected: { status: NetStatus };
  CmdNetConnecting: { status: NetStatus };
  CmdNetClosed: { status: NetStatus };
  CmdNetClosing: { status: NetStatus };
  CmdNetError: void;
  /** A command could not leave; true while a road is being opened. */
  no_road: boolean;
  MqttConnected: void;
  WsConnected: void;
  WssConnected: void;
  /** The gateway has answered through the cloud. */
  MqttGwConnected: true;
}
