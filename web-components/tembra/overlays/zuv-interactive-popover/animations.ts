/*
 * Fades a closing popover and its backdrop out within 300 ms. The class that marks it as presented
 * goes only afterwards, so the popover keeps it during the fade.
 */
import type { AnimationBuilder } from '../manager';

export const interactivePopoverLeaveAnimation: AnimationBuilder = async (AnimationClass, popover) =>
  new AnimationClass()
    .addElement(popover)
    .easing('ease')
    .duration(300)
    .afterRemoveClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(popover.querySelector(':scope > zuv-backdrop')).fromTo('opacity', 0.32, 0))
    .add(new AnimationClass().addElement(popover.querySelector('.popover-wrapper')).fromTo('opacity', 0.99, 0))
    .add(new AnimationClass().addElement(popover.querySelector('.popover-viewport')).fromTo('opacity', 0.01, 1));
