import { cbc } from '@noble/ciphers/aes.js';
import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { environment } from '../../../environments/environment';
import { proofOf, versionOfImage } from './firmware-maker';
import { simulatedPhone } from './phone';

/** What goes wrong between the phone and the devices of the mesh. */
export interface MeshFaults {
  /** The chunk, counted from 1, that is lost on its way. */
  lostChunk?: number;
  /** Every answer comes on the second characteristic, too: so many milliseconds after the first. */
  doubledAfter?: number;
  /** Milliseconds by which every answer comes too late. */
  lateBy?: number;
  /** Doesn't know the maker's secret. */
  counterfeit?: boolean;
  /** Takes no image, as with a weak battery. */
  unwilling?: boolean;
  /** Comes back from its restart with the version that it had. */
  fallsBack?: boolean;
}

export type Notify = (characteristic: 'FED6' | 'FED8', frame: Uint8Array) => void;

const RESTARTS_AFTER = 1500;
const RESTART_TAKES = 3000;

/** A device of the mesh as a phone meets it: it proves itself, takes an image, checks it, and restarts. */
export class MeshDevice {
  isRestarting = false;
  private key?: string;
  private isTrusted = false;
  private announced?: number;
  private chunks: Uint8Array[] = [];

  constructor(
    /** As the home has it: in lower case, without colons. */
    readonly id: string,
    public version: string,
  ) {}

  /** Its answer carries the id of the request. */
  hear(frame: Uint8Array, notify: Notify): void {
    const { lateBy = 0, doubledAfter } = faults();
    const [command, payload] = this.answer(frame[1], frame.subarray(4)) ?? [];
    if (!command || !payload) return;
    const answer = concatBytes(Uint8Array.of(frame[0], command, 0, payload.length), payload);
    setTimeout(() => notify('FED8', answer), lateBy);
    if (doubledAfter !== undefined) setTimeout(() => notify('FED6', answer), lateBy + doubledAfter);
  }

  private answer(command: number, payload: Uint8Array): [number, Uint8Array] | undefined {
    if (command === 0x10) return [0x11, this.prove(String.fromCharCode(...payload))];
    if (command === 0x12) {
      this.isTrusted = !!this.key && payload[0] === 0;
      return [0x13, Uint8Array.of(0)];
    }
    if (!this.isTrusted) return undefined;
    const aes = () => cbc(hexToBytes(this.key!), utf8ToBytes(environment.AES_IV));
    const sealed = (...bytes: number[]) => aes().encrypt(Uint8Array.from(bytes));
    switch (command) {
      case 0x20:
        return [0x21, sealed(0, ...this.version.split('.').map(Number).reverse(), 0)];
      case 0x22:
        return [0x23, sealed(Number(this.begin(aes().decrypt(payload))))];
      case 0x2f:
        if (this.chunks.length + 1 === faults().lostChunk) return undefined;
        this.chunks.push(payload);
        return [0x24, sealed(0)];
      case 0x25:
        return [0x26, sealed(Number(this.install()))];
      default:
        return undefined;
    }
  }

  private prove(challenge: string): Uint8Array {
    const { answer, key } = proofOf(faults().counterfeit ? '' : this.id, challenge);
    this.key = key;
    this.isTrusted = false;
    return hexToBytes(answer);
  }

  private begin(request: Uint8Array): boolean {
    const isWilling = request.length === 12 && !faults().unwilling;
    const size = request.subarray(5, 9).reduce((sum, byte) => sum * 256 + byte, 0);
    this.announced = isWilling ? size : undefined;
    this.chunks = [];
    return isWilling;
  }

  private install(): boolean {
    const image = concatBytes(...this.chunks);
    const version = image.length === this.announced && versionOfImage(image);
    if (!version) return false;
    setTimeout(() => {
      this.isTrusted = false;
      if (!faults().fallsBack) this.version = version;
      this.setRestarting(true);
      setTimeout(() => this.setRestarting(false), RESTART_TAKES);
    }, RESTARTS_AFTER);
    return true;
  }

  private setRestarting(isRestarting: boolean): void {
    this.isRestarting = isRestarting;
    // The radio looks whom it has lost.
    simulatedPhone().change({});
  }
}

const faults = () => simulatedPhone().state.mesh;
