/*
 * Offers a button for each of several phone facilities and lists what their callbacks report. Each
 * button calls a service with callbacks, and most of these come from one small factory that
 * appends a labelled line. The version check is answered over the event bus instead, so its
 * listener is set up on entering. Leaving ends that listener and stops a running scan.
 */
import { KeyValuePipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { BiometricsService } from '../../service/biometrics/biometrics.service';
import { BleService } from '../../service/ble/ble.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { FileService } from '../../service/file.service';
import { PermissionService } from '../../service/permission.service';
import { UpdateService } from '../../service/update.service';
import { Visit } from '../../utils/visit';
import { ShareModule } from '../share/share.module';

const PHOTO = 'playground_photo';

/** The phone's facilities, each with a button, and what they say. */
@Component({
  selector: 'app-phone',
  template: `
    <ion-content>
      <section>
        <h1>Phone</h1>
        <div
          id="photo"
          role="img"
          aria-label="Photo"
          style="height: 120px; background-size: cover"
        ></div>
        @for (road of roads | keyvalue; track road.key) {
          <button type="button" (click)="road.value()">{{ road.key }}</button>
        }
        <ol>
          @for (line of heard(); track $index) {
            <li>{{ line }}</li>
          }
        </ol>
      </section>
    </ion-content>
  `,
  styleUrl: './playground.page.scss',
  imports: [ShareModule, KeyValuePipe],
})
export class PhonePage implements ViewWillEnter, ViewWillLeave {
  private readonly biometrics = inject(BiometricsService);
  private readonly ble = inject(BleService);
  private readonly bus = inject(EventBusService);
  private readonly files = inject(FileService);
  private readonly permissions = inject(PermissionService);
  private readonly update = inject(UpdateService);
  private visit = new Visit();

  protected readonly heard = signal<string[]>([]);

  /**
   * The keys are the button labels, and the keyvalue pipe sorts them, so the order here is not the
   * order on the screen. Each entry is a function because the callbacks it passes are fields
   * assigned further down, which exist by the time of a click.
   */
  protected readonly roads: Record<string, () => void> = {
    photo: () => this.permissions.checkPhotoPermission(this.pickPhoto, this.hear('no permission')),
    owner: () => this.biometrics.startVerify(this.hear('verified'), this.hear('not verified')),
    scan: () => this.ble.scan(this.showDevices, this.hear('scanning'), this.hear('no scan')),
    // Connects to the first device in the list, so a scan must have found one before.
    connect: () => this.ble.connectTo(this.device(), this.identify, this.hear('no device'), true),
    update: () => this.update.checkAppVersion(),
  };

  ionViewWillEnter(): void {
    // Takes the answer to the version check: a needed update is downloaded at once, with progress
    // going to the list; otherwise a line says so.
    const offer = ({ need }: { need: boolean }) =>
      need ? this.update.upgradeApp(this.download) : this.hear('up to date')();
    this.visit = new Visit();
    this.visit.add(this.bus.subscribe('app_version_check', offer));
    this.visit.add(() => this.ble.stopScan());
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  private readonly pickPhoto = () => {
    const show = () => this.files.showImageFromCache(PHOTO, '#photo');
    this.files.choosePhotoToCache(PHOTO, show, this.hear('no photo'));
  };

  /**
   * Replaces the whole list with the names found so far, where the other callbacks append. A
   * device without a name gives an empty line.
   */
  private readonly showDevices = () =>
    this.heard.set(this.ble.getDevices().map(({ name = '' }) => name));

  private readonly device = () => this.ble.getDevices()[0].id;

  private readonly identify = () =>
    this.ble.sendCustomData('B', this.hear('device'), this.hear('no answer'));

  /**
   * Each report replaces the list, so one percentage stands there. Installing waits for the call
   * that brings a file.
   */
  private readonly download = (percentage: number, file?: string) => {
    this.heard.set([`${percentage}%`]);
    if (file) this.update.onInstall(file);
  };

  /**
   * Makes a listener that remembers its label; the line is added when the listener is called, not
   * here.
   */
  private hear(what: string) {
    return (value?: unknown) => {
      // Object() turns undefined and null into an empty object, so destructuring cannot fail. An
      // error gives its message, a plain value such as 42 gives "device 42", and no argument gives
      // the label alone with a trailing space.
      const { message = value ?? '' } = Object(value) as { message?: unknown };
      this.heard.update((lines) => [...lines, `${what} ${message}`]);
    };
  }
}
