import { isCmdRecord, type CmdBody, type CmdRecord } from '../model/cmd-body';
import { NetStatus } from '../model/net-status';
import { readFrame, writeFrame } from './local-frame';
import type { LocalSocket, SocketHandlers } from './local-socket';
import { NetworkBase } from './network-base';

/** A gateway reached on the local network: both kinds of link speak the same frames. */
export abstract class NetworkLocal extends NetworkBase {
  private socket: LocalSocket | null = null;
  private clientToken = '';

  /** Calls `open` once all that the socket needs is there, or gives up with `setStatus`. */
  protected abstract prepare(): void;

  connect(): void {
    if (this.status !== NetStatus.CLOSED) return;
    this.setStatus(NetStatus.CONNECTING);
    this.clientToken = `APP-${this.getClientId() ?? ''}`;
    this.prepare();
  }

  close(): void {
    if (this.status === NetStatus.CLOSED) return;
    if (!this.socket) {
      this.setStatus(NetStatus.CLOSED);
      return;
    }
    this.setStatus(NetStatus.CLOSING);
    this.socket.close().catch((error: unknown) => {
      this.services.log.error('NetworkLocal close error:', this.model, error);
      // A socket that can't be closed reports nothing more, and would keep the next link away.
      this.onClose();
    });
  }

  send(command: CmdBody | CmdRecord): boolean {
    // Locks, sockets and the like listen to the cloud only.
    if (isCmdRecord(command) || !this.socket || !this.isConnected()) {
      this.services.log.warn('NetworkLocal send --> not sent', this.model, command.topic);
      return false;
    }
    const frame = writeFrame(command, this.serialNo, this.clientToken);
    this.socket.send(frame).catch((error: unknown) => {
      this.services.log.error('NetworkLocal send --> failed', this.model, command.topic, error);
    });
    this.services.log.log('NetworkLocal send', this.model, command.topic, command.serialNo);
    return true;
  }

  protected open(openSocket: (handlers: SocketHandlers) => LocalSocket): void {
    this.socket = openSocket({
      onOpen: () => this.onOpen(),
      onMessage: (text) => this.onMessage(text),
      onError: () => this.onError(),
      onClose: (code) => this.onClose(code),
    });
  }

  private onMessage(text: string): void {
    const reply = readFrame(text, this.clientToken);
    if (!reply) return;
    this.services.log.log('NetworkLocal onMessage', this.model, reply.topic, reply.data['error']);
    this.pulishEvent(reply.topic, reply);
  }
}
