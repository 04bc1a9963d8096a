import { Directive, computed, inject, input } from '@angular/core';
import { UIDataService } from '../../service/helper/ui-data.service';
import { HomeService } from '../../service/home.service';
import { VisitedPage } from '../share/visited-page';

/** A page of one hub: the one that the address names, else the home's main gateway. */
@Directive()
export abstract class HubPage extends VisitedPage {
  protected readonly home = inject(HomeService);
  protected readonly uiData = inject(UIDataService);

  /** Its serial number. */
  readonly id = input('');

  protected readonly serialNo = computed(() => this.id() || this.uiData.getGatewaySerialNO());
  protected readonly hub = computed(() =>
    this.serialNo() === this.uiData.getGatewaySerialNO()
      ? this.uiData.getGatewayInfo()
      : this.home.getDeviceParts(this.serialNo())[0],
  );
}
