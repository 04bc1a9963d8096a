import type { Step } from '../../../service/engmode/steps';
import { DestroyRef, Directive, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import type { Subscription } from 'rxjs';
import { onPause } from '../../../platform/app-life';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EngmodeService } from '../../../service/engmode.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { TextService } from '../../../service/text.service';
import { isEqual } from '../../../utils/is-equal';
import { Visit } from '../../../utils/visit';
import { type Room, devicesOf, settled, wizardRooms } from './rooms';

/** A large template is not copied and encrypted for each letter that is typed. */
const REST_MS = 800;

/**
 * One of the five pages on which a template is made. What is changed reaches the working template, and
 * so the draft on the phone, once the fingers rest, and at the latest when the page or the app is left.
 */
@Directive()
export abstract class WizardStep implements ViewWillEnter, ViewWillLeave {
  protected readonly engmode = inject(EngmodeService);
  protected readonly intelligent = inject(IntelligentService);
  protected readonly navigator = inject(NavigatorService);
  protected readonly texts = inject(TextService);
  protected readonly toast = inject(CustomToastService);

  protected readonly rooms = signal<readonly Room[]>([]);
  protected visit = new Visit();
  private unstored?: Subscription;

  protected abstract readonly step: Step;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.ionViewWillLeave());
  }

  ionViewWillEnter(): void {
    const { engmode } = this;
    this.visit = new Visit();
    this.visit.add(
      onPause(() => {
        this.store();
        engmode.writeTmpData();
      }),
    );
    // However the step was reached, the scene pages must work on the template.
    engmode.setInEngmode();
    this.intelligent.setIsEngMode(true);
    this.rooms.set(wizardRooms(engmode.toInstallRooms, engmode.getFloorList()));
    this.enter();
    engmode.saveTmpData(this.step.path);
  }

  ionViewWillLeave(): void {
    this.store();
    this.visit.unsubscribe();
  }

  onBack(): void {
    this.goBack(this.step.back);
  }

  /** The rooms have been read anew. */
  protected abstract enter(): void;

  protected setRooms(rooms: readonly Room[]): void {
    this.rooms.set(settled(rooms, this.engmode.getFloorList()));
    this.unstored?.unsubscribe();
    const isStored = isEqual(this.rooms(), this.engmode.toInstallRooms);
    this.unstored = isStored ? undefined : this.visit.after(REST_MS, () => this.store());
  }

  protected store(): void {
    if (!this.unstored) return;
    this.unstored.unsubscribe();
    this.unstored = undefined;
    const { engmode } = this;
    const devices = devicesOf(this.rooms());
    engmode.setToInstallRooms(this.rooms());
    engmode.setToInstallDevices(devices);
    engmode.setToInstallGateway(devices);
    engmode.setConstructedRooms();
  }

  protected goForward(url: string, param = {}): void {
    this.store();
    this.navigator.navigateForward(url, param);
  }

  protected goBack(url: string, param = {}): void {
    this.store();
    this.navigator.navigateBack(url, param);
  }

  /** @param code of a text under "engmode." */
  protected refuse(code: string): void {
    this.toast.showModuleErrorToast('engmode', code);
  }
}
