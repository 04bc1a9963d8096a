import { Injectable } from '@angular/core';
import { readBase64 } from '../../platform/files';

/** After this time the place of a picture that can't be shown stays empty. */
const PATIENCE_MS = 5_000;
const LOOK_AGAIN_MS = 50;
const READ_AGAIN_MS = 500;
/** Within this time a page may have drawn the element anew, without its picture. */
const SETTLED_MS = 200;

/** Picture files tell what they are by how they begin, here in Base64. */
const TYPES: Partial<Record<string, string>> = { i: 'png', R: 'gif', U: 'webp' };

/** Puts the photos that the app keeps behind elements of its pages. */
@Injectable({ providedIn: 'root' })
export class CachedPictures {
  private readonly imageLoading = new Set<string>();
  /** Who asked last for a picture behind that selector. */
  private readonly latest = new Map<string, symbol>();

  async put(fileName: string, target: HTMLElement): Promise<void> {
    const content = await readBase64(fileName);
    if (!content) throw undefined;
    const type = TYPES[content[0]] ?? 'jpeg';
    target.style.backgroundImage = `url("data:image/${type};base64,${content}")`;
  }

  /** Waits for the element. A call for a selector whose picture is just being loaded is dropped. */
  async show(fileName: string, selector: string): Promise<void> {
    if (this.imageLoading.has(selector)) return;
    const request = Symbol();
    this.latest.set(selector, request);
    const end = Date.now() + PATIENCE_MS;
    while (Date.now() < end && this.latest.get(selector) === request) {
      const element = find(selector);
      const isShown = !!element && (await this.load(fileName, element, selector));
      await pause(!element ? LOOK_AGAIN_MS : isShown ? SETTLED_MS : READ_AGAIN_MS);
      if (isShown && find(selector)?.style.backgroundImage) return;
    }
  }

  private async load(fileName: string, element: HTMLElement, selector: string): Promise<boolean> {
    this.imageLoading.add(selector);
    try {
      await this.put(fileName, element);
      return true;
    } catch {
      return false;
    } finally {
      this.imageLoading.delete(selector);
    }
  }
}

const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
