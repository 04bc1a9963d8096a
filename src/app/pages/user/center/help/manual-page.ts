import { Directive, computed, inject, input } from '@angular/core';
import { DeviceService } from '../../../../service/device.service';
import { VisitedPage } from '../../../share/visited-page';
import { type ManualPlace, manualAt } from './manuals';

/** A page of one manual, out of the list that the page before has handed to `DeviceService`. */
@Directive()
export abstract class ManualPage extends VisitedPage {
  private readonly manuals = inject(DeviceService).getDeviceManuals();

  readonly seriesIndex = input<string>();
  readonly index = input('0');

  protected readonly place = computed<ManualPlace>(() => {
    const seriesIndex = this.seriesIndex();
    return { ...(seriesIndex && { seriesIndex }), index: this.index() };
  });
  readonly manual = computed(() => manualAt(this.manuals, this.place()));
}
