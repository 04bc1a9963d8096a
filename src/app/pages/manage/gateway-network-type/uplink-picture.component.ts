import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { HubComponent } from '../../../components/hub/hub.component';

/** The gateway with its cable, or with its waves. */
@Component({
  selector: 'app-uplink-picture',
  template: `
    <svg viewBox="0 0 358 232" fill="none">
      @if (uplink() === 'wired') {
        <path d="M190 116h66" stroke="var(--ink)" stroke-width="10" />
        <path d="M246 107v18l22 8V99Z" fill="var(--ink)" />
        <rect x="266" y="88" width="68" height="56" rx="8" stroke="var(--ink)" stroke-width="4" />
        <path d="M312 98v36" stroke="var(--glow)" stroke-width="28" stroke-dasharray="4" />
      } @else {
        <g stroke="var(--brand)" stroke-width="13" stroke-linecap="round">
          <path d="M219 62a122 122 0 0 1 0 108" />
          <path d="M253 45a160 160 0 0 1 0 142" opacity="0.6" />
          <path d="M287 28a198 198 0 0 1 0 176" opacity="0.3" />
        </g>
      }
    </svg>
    <app-hub [lit]="100" />
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      width: min(100%, 358px, 62vh);
      margin: 0 auto;
      container-type: inline-size;
    }

    svg {
      display: block;
    }

    app-hub {
      --size: 47cqw;

      position: absolute;
      inset: 9cqw auto auto 7cqw;
    }
  `,
  imports: [HubComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
})
export class UplinkPictureComponent {
  readonly uplink = input.required<'wired' | 'wireless'>();
}
