import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { CustomToastService } from '../../service/custom-toast.service';
import type { Result } from '../../service/model/result';

/** Saves how the user wants to see the home, and tells how that went. */
@Injectable({ providedIn: 'root' })
export class LayoutSaver {
  private readonly toast = inject(CustomToastService);

  /** @param words the notices while it is being saved ("wait.…", if any) and afterwards ("success.…") */
  save(change: Observable<Result | null>, words: { wait?: string; saved: string }): void {
    if (words.wait) this.toast.showWaitMessageToast(words.wait);
    else this.toast.showWaitToast();
    change.subscribe((reply) => {
      if (reply?.code !== 200) {
        this.toast.showErrorToast(2009);
        return;
      }
      this.toast.showSuccessMessageToast(words.saved);
    });
  }
}
