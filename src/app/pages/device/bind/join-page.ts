import { Directive, booleanAttribute, input } from '@angular/core';
import type { PageParams } from '../../../service/navigator/navigator.service';
import { VisitedPage } from '../../share/visited-page';

/** A page that is told of a device which a gateway is to let in. */
@Directive()
export abstract class JoinPage extends VisitedPage {
  /** From its label. Without both, whatever device comes by is taken. */
  readonly deviceId = input('');
  readonly installCode = input('');
  readonly deviceName = input('');
  readonly type = input('');
  readonly roomId = input<string>();
  readonly modeBusModelId = input('');
  /** The home has it already, and it has lost its network. */
  readonly fastNetMode = input(false, { transform: booleanAttribute });

  /** All of it, for the next page. */
  protected joining(): PageParams {
    return {
      deviceId: this.deviceId(),
      installCode: this.installCode(),
      deviceName: this.deviceName(),
      type: this.type(),
      roomId: this.roomId(),
      modeBusModelId: this.modeBusModelId(),
      fastNetMode: this.fastNetMode(),
    };
  }
}
