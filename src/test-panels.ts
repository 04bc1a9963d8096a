import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Payload } from '../simulator/home/records';
import type { DevicePanel } from './app/pages/panel/panel-frame/device-panel';
import { CmdApiService } from './app/service/cmd/cmd-api.service';
import { CustomToastService } from './app/service/custom-toast.service';
import { DiscoverHelperService } from './app/service/helper/discover-helper.service';
import { TestHome } from './test-home';
import { createPage } from './test-page';

/** Panels in the simulated home, whose devices hear what is sent to them. Needs fake timers. */
export class TestPanels {
  readonly at = new TestHome().open();
  /** The type that the gateway was told, or "mesh", and the payload. */
  readonly sent: [string, object][] = [];
  /** Error codes, and the texts of other notices. */
  readonly said: unknown[] = [];
  hasRoad = true;

  constructor() {
    const send = (id: string, type: string, payload: object) => {
      this.sent.push([type, payload]);
      if (this.hasRoad) this.at.sim.operate(id, structuredClone(payload) as Payload);
      return this.hasRoad;
    };
    const api = TestBed.inject(CmdApiService);
    api.controlDevicePayload = (id, type, payload) => send(id, type ?? '', payload);
    api.controlSpsDevice = (id, _, payload) => send(id, 'mesh', payload);
    const toast = TestBed.inject(CustomToastService);
    toast.showErrorToast = (code) => void this.said.push(code);
    toast.showToast = ({ message }) => void this.said.push(message);
    toast.showAlertMessage = (code) => void this.said.push(code);
    toast.showAlertDialog = (...[header, message]) => void this.said.push(`${header} ${message}`);
    TestBed.inject(DiscoverHelperService).isDeviceOffline = () => false;
  }

  /** The device tells something of its own accord. */
  report(name: string, payload: Payload): void {
    this.at.sim.change(this.at.idOf(name), { payload });
    vi.advanceTimersByTime(100);
  }

  open<T extends DevicePanel>(panel: Type<T>, name: string, switchIndex?: number) {
    const fixture = createPage(panel, { deviceId: this.at.idOf(name), switchIndex });
    const page = fixture.componentInstance;
    page.ionViewWillEnter();
    const screen = (): HTMLElement => {
      fixture.detectChanges();
      return fixture.nativeElement as HTMLElement;
    };
    /** The button whose name begins so. */
    const key = (label: string) =>
      [...screen().querySelectorAll('button')].find((button) =>
        (button.getAttribute('aria-label') ?? button.textContent).trim().startsWith(label),
      );
    screen();
    return { page, key, text: () => screen().textContent.replace(/\s+/g, ' ') };
  }
}
