import { Component, computed } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { keysBesides } from '../remote/key-layouts';
import { LibraryPanel } from '../remote/library-panel';
import { RemoteFrameComponent } from '../remote/remote-frame.component';

/** The infrared remote of a fan of any brand. Its keys are whatever its code set has. */
@Component({
  selector: 'app-midea-fan',
  templateUrl: './midea-fan.component.html',
  styleUrl: './midea-fan.component.scss',
  imports: [ShareModule, RemoteFrameComponent],
})
export class MideaFanComponent extends LibraryPanel {
  readonly type = 'fan';

  protected readonly commands = computed(() => {
    const codes = this.shownCodes();
    return keysBesides(['power'], codes).map((key) => ({
      key,
      name: codes!.rc_command[key].kn || key,
    }));
  });
}
