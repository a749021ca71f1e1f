/*
 * Fades a modal in and out. Each builder puts the timing and the class changes on an animation of
 * the modal itself and hangs two children under it, one for the backdrop and one for the panel,
 * which set no timing of their own.
 */
import type { AnimationBuilder } from '../manager';

export const modalEnterAnimation: AnimationBuilder = async (AnimationClass, modal) =>
  new AnimationClass()
    .addElement(modal)
    .easing('cubic-bezier(0.36,0.66,0.04,1)')
    .duration(280)
    .beforeAddClass('show-modal')
    .afterAddClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(modal.querySelector(':scope > zuv-backdrop')).fromTo('opacity', 0.01, 0.32))
    .add(
      new AnimationClass()
        .addElement(modal.querySelector('.modal-wrapper'))
        .fromTo('opacity', 0.01, 1)
        .fromTo('translateY', '0px', '0px'),
    );

/**
 * The backdrop starts at 0.32, where entering left it, so that it does not jump; change both
 * numbers together.
 */
export const modalLeaveAnimation: AnimationBuilder = async (AnimationClass, modal) =>
  new AnimationClass()
    .addElement(modal)
    .easing('cubic-bezier(0.47,0,0.745,0.715)')
    .duration(200)
    .afterRemoveClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(modal.querySelector(':scope > zuv-backdrop')).fromTo('opacity', 0.32, 0))
    .add(
      new AnimationClass()
        .addElement(modal.querySelector('.modal-wrapper'))
        .fromTo('opacity', 0.99, 0)
        .fromTo('translateY', '0px', '0px'),
    );
