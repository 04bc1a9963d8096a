/*
 * Shows a list of devices that arrives as JSON text, without any live connection to the signal
 * tree. The text is parsed and checked field by field, and its entries become signal nodes without
 * children, which the device component can draw like those of the tree. The tip is worked out from
 * the same nodes.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { parseJson } from '../../../utils/parse-json';
import { list, record, text } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { VisitedPage } from '../../share/visited-page';
import { SignalDeviceComponent } from '../signal-quality-detection/signal-device.component';
import {
  SIGNAL_TEXTS,
  SignalHelpComponent,
} from '../signal-quality-detection/signal-help.component';
import { type SignalLevel, signalNode } from '../signal-quality-detection/signal-tree';

/**
 * Falls back to weak for whatever is no own key of SIGNAL_TEXTS; an inherited name such as
 * "toString" does not pass either.
 */
const level = (told: unknown) =>
  Object.hasOwn(SIGNAL_TEXTS, text(told)) ? (told as SignalLevel) : 'icon-signal-weak';
const entries = list(
  record({ icon: text, name: text, signal: level, place: text, deviceId: text }),
);

/** The devices that hang on one scene panel, as they were when it was opened. */
@Component({
  selector: 'app-sub-signal',
  templateUrl: './sub-signal.component.html',
  styleUrl: './sub-signal.component.scss',
  imports: [ShareModule, SignalDeviceComponent, SignalHelpComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SubSignalComponent extends VisitedPage {
  readonly title = input('');
  readonly deviceName = input('');
  readonly deviceIcon = input('');
  /** JSON text of the devices. */
  readonly list = input('');

  /**
   * The entries carry no type, but a node must have one; the empty text keeps them from counting
   * as sub-gateways.
   */
  protected readonly nodes = computed(() =>
    entries(parseJson(this.list())).map((entry) =>
      signalNode({ ...entry, type: '' }, entry.signal),
    ),
  );
  /**
   * Shown when fewer than half are strong: one of three gives 1 < 1.5 and shows it, one of two
   * gives 1 < 1 and does not. An empty list shows none, as 0 < 0 is false.
   */
  protected readonly showTip = computed(() => {
    const strong = this.nodes().filter(({ signal }) => signal() === 'icon-signal-strong');
    return strong.length < this.nodes().length / 2;
  });
}
