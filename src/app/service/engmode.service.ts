import { Injectable } from '@angular/core';

/** The installer's modes: building a template of a home, and trying one that was just installed. */
@Injectable({ providedIn: 'root' })
export class EngmodeService {
  private inEngMode = false;
  private isTrial = false;

  checkIfInEngMode(): boolean {
    return this.inEngMode;
  }

  setInEngmode(): void {
    this.inEngMode = true;
  }

  clearInEngmode(): void {
    this.inEngMode = false;
  }

  getIsTrial(): boolean {
    return this.isTrial;
  }

  setIsTrial(isTrial: boolean): void {
    this.isTrial = isTrial;
  }
}
