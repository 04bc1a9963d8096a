import { Injectable, inject } from '@angular/core';
import { CustomToastService } from '../custom-toast.service';
import { HomeService } from '../home.service';
import { isFresh } from '../model/result';

/** The gate to what only the owner of the home may do. */
@Injectable({ providedIn: 'root' })
export class Ownership {
  private readonly home = inject(HomeService);
  private readonly toast = inject(CustomToastService);

  /** Who is refused reads so. If the home was handed to him a moment ago, his next tap works. */
  isOwner(): boolean {
    if (this.home.isHomeOwner()) return true;
    this.toast.showAlertMessage('home_owner');
    const homeId = this.home.getHomeId() ?? '';
    this.home.getMemberList(homeId).subscribe((reply) => {
      const owner = isFresh(reply) && reply.body.find(({ homeOwner }) => homeOwner);
      if (owner) this.home.updateHomeOwner(homeId, owner);
    });
    return false;
  }
}
