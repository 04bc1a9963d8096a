/*
 * Shows one found item as a row and writes it to the log when the row is created.
 */
import { ChangeDetectionStrategy, Component, type OnInit, inject, input } from '@angular/core';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { LogService } from '../../service/log.service';
import { IconComponent } from '../icon/icon.component';

/** A row for something found nearby: a device, a gateway, a network. */
@Component({
  selector: 'app-ble-device',
  templateUrl: './ble-device.component.html',
  styleUrl: './ble-device.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BleDeviceComponent implements OnInit {
  private readonly log = inject(LogService);
  readonly device = input<{ name?: string } | null>();

  ngOnInit(): void {
    // The input is already set here, unlike in the constructor. A device that is replaced later
    // isn't logged again.
    this.log.log('BleDeviceComponent ngoninit', JSON.stringify(this.device()));
  }
}
