import { type Page, expect } from '@playwright/test';
import axe from 'axe-core';

const CONTRAST = 4.5;
const TOUCH = 44;
const CONTROLS =
  'button, a[href], input, select, textarea, [role=button], [role=switch], [role=slider]';
const NAMELESS =
  /^\s*- (button|link|textbox|searchbox|checkbox|radio|switch|slider|combobox|menuitem\w*)\b(?! ").*/gm;

const RULES: axe.RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa'],
  resultTypes: ['violations'],
  rules: {
    // A page without any control scrolls by keys all the same: browsers give such an area the focus themselves.
    'scrollable-region-focusable': { enabled: false },
  },
};

interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** What can be seen of one line of text. */
interface Line extends Box {
  text: string;
  colour: string;
  opacity: number;
}

/**
 * What is on the screen can be read and touched: text has its contrast and isn't cut through, each
 * control is big enough for a thumb and has a name. Of a dialog, only the dialog is looked at.
 */
export async function expectGoodLook(page: Page, screen = 'the screen'): Promise<void> {
  // A page that still slides in gets its time.
  await expect.poll(() => faultsOfLook(page), { message: `The look of ${screen}` }).toEqual([]);
}

/** The page keeps to the rules of WCAG 2.1, A and AA, as far as `axe` can tell. */
export async function expectNoBarrier(page: Page, screen = 'the screen'): Promise<void> {
  await expect.poll(() => findBarriers(page), { message: `Barriers on ${screen}` }).toEqual([]);
}

export async function findBarriers(page: Page): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  return page.evaluate(async (rules) => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(rules);
    return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  }, RULES);
}

/** As the phone's setting for larger text does: Android enlarges letters and lines, an iPhone the app's points. */
export async function enlargeText(page: Page, percent = 130): Promise<void> {
  const isIphone = await page.evaluate(
    () => (window as { Capacitor?: { getPlatform(): string } }).Capacitor?.getPlatform() === 'ios',
  );
  await page.addStyleTag({
    content: isIphone
      ? `:root { --pt: ${percent / 100}px !important; }`
      : `* { text-size-adjust: ${percent}% !important; }`,
  });
}

export async function faultsOfLook(page: Page): Promise<string[]> {
  const ground = await page.screenshot({
    animations: 'disabled',
    scale: 'css',
    style:
      '* { -webkit-text-fill-color: transparent !important; text-decoration: none !important; }',
  });
  const { lines, cut } = await page.evaluate(findText, CONTROLS);
  const picture = ground.toString('base64');
  const faults = [
    ...(await page.evaluate(findFaint, { lines, picture, least: CONTRAST })),
    ...cut,
    ...(await page.evaluate(findSmall, { controls: CONTROLS, least: TOUCH })),
    ...((await page.locator('body').ariaSnapshot()).match(NAMELESS) ?? []).map(
      (control) => `no name: ${control.trim().slice(2)}`,
    ),
  ];
  return lines.length ? [...new Set(faults)] : ['nothing to read'];
}

// What follows runs in the browser, each function by itself.

function findText(controls: string): { lines: Line[]; cut: string[] } {
  /** Of the fade in which a list ends. */
  const FADE = 16;
  const lines: Line[] = [];
  const cut: string[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const text = walker.currentNode.textContent!.trim();
    const element = walker.currentNode.parentElement!;
    if (!text || element.closest('svg, .sr-only')) continue;
    if (!element.checkVisibility({ visibilityProperty: true, opacityProperty: true })) continue;
    const range = document.createRange();
    range.selectNode(walker.currentNode);
    for (const whole of range.getClientRects()) look(element, text, whole);
  }
  return { lines, cut };

  function look(element: Element, text: string, whole: DOMRect): void {
    let { left, top, right, bottom } = whole;
    let [opacity, scrolls, isCut] = [1, false, false];
    for (let at: Element | null = element; at; at = at.assignedSlot ?? parentOf(at)) {
      const style = getComputedStyle(at);
      const box = at.getBoundingClientRect();
      if (style.clipPath !== 'none') return;
      opacity *= Number(style.opacity);
      scrolls ||= /auto|scroll/.test(style.overflow);
      const clips = style.overflow !== 'visible';
      if (!scrolls && (clips || at.matches(controls))) {
        const isTooWide = Math.max(box.left - left, right - box.right) > 2;
        // A long name may end in dots, but not what is wrong.
        const mayEnd = style.textOverflow === 'ellipsis' && !element.closest('[role=alert]');
        isCut ||= isTooWide && !mayEnd;
        // Lines are a little higher than their letters.
        isCut ||= Math.max(box.top - top, bottom - box.bottom) > whole.height / 4;
      }
      if (clips) {
        [left, right] = [Math.max(left, box.left), Math.min(right, box.right)];
        top = Math.max(top, box.top);
        bottom = Math.min(bottom, box.bottom - (style.maskImage === 'none' ? 0 : FADE));
        if (right - left < 4 || bottom - top < 4) return;
      }
      if (style.position === 'fixed') break;
    }
    const front = document.elementFromPoint((left + right) / 2, (top + bottom) / 2);
    const isInFront = front && (front.contains(element) || element.contains(front));
    const letsThrough = getComputedStyle(element).pointerEvents === 'none';
    if (element.closest('[inert]') || !(isInFront || letsThrough)) return;
    if (isCut) cut.push(`cut: "${text}"`);
    // What can't be used now is dimmed on purpose.
    if (element.closest(':disabled, [aria-disabled=true]') && opacity < 1) return;
    lines.push({
      text,
      left,
      top,
      right,
      bottom,
      opacity,
      colour: getComputedStyle(element).color,
    });
  }

  function parentOf(element: Element): Element | null {
    return element.parentElement ?? (element.parentNode as ShadowRoot).host ?? null;
  }
}

/** Against the pixels behind the text, so that pictures and veils count as they are seen. */
async function findFaint(given: { lines: Line[]; picture: string; least: number }) {
  const bytes = Uint8Array.from(atob(given.picture), (sign) => sign.charCodeAt(0));
  const image = await createImageBitmap(new Blob([bytes]));
  const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
  canvas.drawImage(image, 0, 0);
  const linear = (part: number) =>
    part <= 10 ? part / 255 / 12.92 : ((part / 255 + 0.055) / 1.055) ** 2.4;
  const light = ([red, green, blue]: number[]) =>
    0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue) + 0.05;

  return given.lines.flatMap(({ text, colour, opacity, left, top, right, bottom }) => {
    const ink = colour.match(/[\d.]+/g)!.map(Number);
    const cover = (ink[3] ?? 1) * opacity;
    const { data } = canvas.getImageData(left, top, right - left, bottom - top);
    const contrasts: number[] = [];
    for (let at = 0; at < data.length; at += 4) {
      const behind = [data[at], data[at + 1], data[at + 2]];
      const seen = behind.map((part, index) => part + (ink[index] - part) * cover);
      const ratio = light(seen) / light(behind);
      contrasts.push(Math.max(ratio, 1 / ratio));
    }
    // The worst tenth may be an edge or a line that only touches the text.
    const contrast = contrasts.sort((a, b) => a - b)[Math.floor(contrasts.length / 10)];
    return contrast < given.least ? [`faint: "${text}" has ${contrast.toFixed(2)}`] : [];
  });
}

function findSmall({ controls, least }: { controls: string; least: number }): string[] {
  return [...document.querySelectorAll<HTMLElement>(controls)].flatMap((control) => {
    const target = control.closest('label') ?? control;
    const { x, y, width, height } = target.getBoundingClientRect();
    const isInFront = target.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    // A link within a sentence is as high as its line.
    if (!isInFront || getComputedStyle(target).display === 'inline') return [];
    // The thumb may get more than the eye sees.
    const more = getComputedStyle(target, '::after');
    const isWide = Math.max(width, parseFloat(more.width) || 0) > least - 0.5;
    const isHigh = Math.max(height, parseFloat(more.height) || 0) > least - 0.5;
    const name = control.ariaLabel ?? target.textContent.trim();
    return isWide && isHigh
      ? []
      : [`small: "${name}" is ${Math.round(width)} × ${Math.round(height)}`];
  });
}
