import { Pipe, type PipeTransform, inject } from '@angular/core';
import { TextService } from '../service/text.service';

/** Shows the text of a key; a plain text is shown as it is. Follows a change of the language. */
@Pipe({ name: 'translate', pure: false })
export class TranslatePipe implements PipeTransform {
  private readonly texts = inject(TextService);

  transform(key: string | null | undefined): string {
    return key ? this.texts.get(key) : '';
  }
}
