import { type Animation, type AnimationBuilder, createAnimation } from '@ionic/core/components';
import { motion } from '../../utils/motion';

/** What the toolkit hands to a page transition. */
interface Transition {
  enteringEl: HTMLElement;
  leavingEl?: HTMLElement;
  direction?: string;
  duration?: number;
}

/** Forward, the new page slides in over the old one; back, the old page slides off the new one. */
export const myTransitionAnimation: AnimationBuilder = (_outlet, change: Transition): Animation => {
  const back = change.direction === 'back';
  const entering = pageOf(change.enteringEl);
  const page = createAnimation()
    .addElement(entering)
    .beforeRemoveClass(['ion-page-invisible', 'ion-page-hidden']);
  const { duration, easing } = motion('calm', 'pass');
  const transition = createAnimation()
    .duration(change.duration || duration)
    .easing(easing)
    .addAnimation(page);

  if (!back) slide(page, '100%', '0');
  if (back && change.leavingEl) {
    const leaving = createAnimation()
      .addElement(pageOf(change.leavingEl))
      // Until the outlet takes it away, it would stand there once more.
      .afterAddClass('ion-page-hidden');
    transition.addAnimation([
      slide(leaving, '0', '100%'),
      // What can be seen of the old page can be tapped: it doesn't move.
      createAnimation().addElement(change.enteringEl).beforeClearStyles(['pointer-events']),
    ]);
  }
  const toolbar = entering.querySelector('ion-toolbar');
  if (toolbar) transition.addAnimation(createAnimation().addElement(toolbar));
  return transition;
};

const slide = (page: Animation, from: string, to: string) =>
  page.fromTo('transform', `translateX(${from})`, `translateX(${to})`).fromTo('opacity', 1, 1);

function pageOf(view: HTMLElement): HTMLElement {
  if (view.classList.contains('ion-page')) return view;
  return view.querySelector<HTMLElement>(':scope > :is(.ion-page, ion-nav, ion-tabs)') ?? view;
}

const alert = overlay('.alert-wrapper', 'ease', { opacity: 0 }, { opacity: 1 });
const modal = overlay(
  '.modal-wrapper',
  'pass',
  { opacity: 1, transform: 'translateY(100%)' },
  { opacity: 1, transform: 'translateY(0)' },
);

/** The toolkit's alerts come and go like the app's own dialogs, and what it opens in a modal like a sheet. */
export const overlayTransitions = {
  alertEnter: alert(false),
  alertLeave: alert(true),
  modalEnter: modal(false),
  modalLeave: modal(true),
};

function overlay(frame: string, curve: 'ease' | 'pass', away: object, there: object) {
  return (isLeaving: boolean): AnimationBuilder =>
    (element: HTMLElement): Animation => {
      const { duration, easing } = motion(isLeaving ? 'quick' : 'calm', curve);
      const part = (selector: string, ...ends: object[]) =>
        createAnimation()
          .addElement((element.shadowRoot ?? element).querySelector(selector)!)
          .keyframes(
            (isLeaving ? ends.reverse() : ends).map((end, offset) => ({ ...end, offset })),
          );
      return createAnimation()
        .addElement(element)
        .duration(duration)
        .easing(easing)
        .addAnimation([
          part('ion-backdrop', { opacity: 0 }, { opacity: 'var(--backdrop-opacity)' }),
          part(frame, away, there),
        ]);
    };
}
