/*
 * Offers one of three value lists for a fall detector and ties each to the place where its value
 * is kept. The mounting and the light are read from the device's payload and written with
 * configure, whereas the duration is known only from an index in the address and is saved in the
 * cloud. Title, rows and settings go by the same list names.
 */
import { Component, computed, inject, input } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { numberOf } from '../../../utils/number-of';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const STATUSES = {
  installation: [
    { value: 0, label: 'device_panel.wall_mount' },
    { value: 1, label: 'device_panel.ceiling_mount' },
    { value: 2, label: 'device_panel.ceiling_rotate_45' },
  ],
  led_status: [
    { value: 0, label: 'device_panel.off' },
    { value: 1, label: 'device_panel.on' },
  ],
  /** In seconds. */
  fall_detector_time: [
    { value: 0, label: 'device_panel.0_miniute' },
    { value: 300, label: 'device_panel.5_miniute' },
    { value: 600, label: 'device_panel.10_miniute' },
  ],
};
type List = keyof typeof STATUSES;

/**
 * A name that isn't a key of its own, even an inherited one such as toString, gives installation,
 * so the lookup in STATUSES finds a list.
 */
const listNamed = (name: string): List =>
  Object.hasOwn(STATUSES, name) ? (name as List) : 'installation';

/** Where the detector hangs in the drawn room, and what it sees from there. */
const MOUNTS = [
  { detector: 'M57 27h14v14h-14z', beam: 'M57 41h14L106 94H22z', floor: 'M40 78H88L106 94H22z' },
  { detector: 'M56 8H72L74 15H54z', beam: 'M54 15H74L98 94H30z', floor: 'M42 77H86L98 94H30z' },
  {
    detector: 'M64 5L76 11L64 17L52 11z',
    beam: 'M52 11L64 17L76 11L106 86L64 98L22 86z',
    floor: 'M64 74L106 86L64 98L22 86z',
  },
];

/** One of a fall detector's three lists, which the address names. */
@Component({
  selector: 'app-fall-detector',
  templateUrl: './fall-detector.component.html',
  styleUrl: './fall-detector.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class FallDetectorComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  protected override readonly trackedAs = 'FallDetector';
  protected readonly MOUNTS = MOUNTS;

  readonly enterType = input('installation', { transform: listNamed });
  /** The place of the current duration in its list. */
  readonly fallDetectorDelayTimeIndex = input(0, {
    // Text that is no number becomes 0, the first row, but "-1" stays -1 and marks none.
    transform: (text: unknown) => Number(text) || 0,
  });

  protected readonly title = computed(() => `device_panel.${this.enterType()}`);
  protected readonly statusList = computed(() => STATUSES[this.enterType()]);
  protected readonly settings = {
    installation: this.kept('installationMethod'),
    led_status: this.kept('ledStatus'),
    fall_detector_time: this.cloudSetting<number>({
      // Index 1 gives 300 seconds; -1 or 3 gives undefined, a duration that isn't known.
      known: () => STATUSES.fall_detector_time[this.fallDetectorDelayTimeIndex()]?.value,
      // The second argument is the alert switch, so saving a duration here also sends that switch
      // as on.
      save: (seconds) =>
        this.cloud.postFallDetectorTime(seconds, true, this.device().id, this.homeId),
      success: 'change',
    }),
  };

  private kept(field: 'installationMethod' | 'ledStatus') {
    return this.setting<number>({
      read: ({ payload }) => numberOf(payload?.[field]),
      send: (value) => this.configure({ [field]: value }),
    });
  }
}
