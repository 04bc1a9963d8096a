import { type Animation, type AnimationBuilder, createAnimation } from '@ionic/core/components';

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
  const page = createAnimation().addElement(entering).beforeRemoveClass('ion-page-invisible');
  const transition = createAnimation()
    .duration(change.duration || 220)
    .easing('cubic-bezier(0.3, 0, 0.66, 1)')
    .addAnimation(page);

  if (!back) slide(page, '100%', '0');
  if (back && change.leavingEl) {
    transition.addAnimation(
      slide(createAnimation().addElement(pageOf(change.leavingEl)), '0', '100%'),
    );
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
