import { Component, inject, signal } from '@angular/core';
import { LogService } from '../../../service/log.service';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { SelectDialogService } from '../../../service/select-dialog.service';
import { ShareModule } from '../../share/share.module';

interface Channel {
  index: number;
  name: string;
  key?: number;
  relay?: number;
}

const EIGHT = [1, 2, 3, 4, 5, 6, 7, 8];

/** The powerline panel is sold in China only, and its own words are not translated. */
const CHOICES = {
  key: { list: EIGHT.map((value) => ({ value, label: `plc_key_panel.key_${value}` })) },
  relay: {
    room: '一楼·客厅',
    list: EIGHT.map((value) => ({ value, label: 'PLC 八键开关', desc: `继电器 ${value}` })),
  },
};

/** Keys and relays for the channels of a powerline panel. No template holds one yet: two samples, and nothing is kept. */
@Component({
  selector: 'app-plc-key-binding',
  templateUrl: './plc-key-binding.component.html',
  imports: [ShareModule],
  providers: [SelectDialogService],
})
export class PlcKeyBindingComponent {
  private readonly dialog = inject(SelectDialogService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);

  protected readonly targets = ['key', 'relay'] as const;
  protected readonly channels = signal<Channel[]>(
    [1, 2].map((index) => ({ index, name: `开关${index}` })),
  );

  onBack(): void {
    this.navigator.pop();
  }

  protected async choose({ index }: Channel, target: 'key' | 'relay'): Promise<void> {
    const title = `plc_key_panel.select_${target}`;
    const { confirmed, value } = await this.dialog.open({ title, ...CHOICES[target] });
    if (!confirmed) return;
    this.channels.update((all) =>
      all.map((channel) => (channel.index === index ? { ...channel, [target]: value } : channel)),
    );
    this.log.log(`PLC bind ${target}`, { channelIndex: index, [`${target}Index`]: value });
  }
}
