/*
 * Sizes a dialog that holds a tree and builds the animations that show and hide dialogs. The
 * builders only assemble an animation; `runOverlayAnimation` in the manager calls them and plays
 * the result. Opening measures the tree first, so the height is set before the panel fades in.
 */
import type { AnimationBuilder } from '../manager';

const ROW = 44;
const MOST_ROWS = 12;
const SEARCH_BAR = 48;
const FOOTER = 70;
const PADDING = 16;

/** Makes a dialog as high as the tree in it, so that it does not jump when branches open. */
export function sizeTreeDialog(dialog: HTMLElement): void {
  const panel = dialog.querySelector<HTMLElement>('.dialog-wrapper');
  if (!panel?.style) return;
  const content = panel.querySelector<HTMLElement>('.dialog-slot-wrapper');
  if (content) content.style.flexGrow = '1';
  const tree = panel.querySelector('zuv-tree');
  // Without a tree the panel gets no fixed height, though its content may already have been told
  // to grow.
  if (!tree && !content?.querySelector('zuv-tree-menu-container')) return;

  if (content) content.style.overflow = 'hidden';
  setTimeout(() => panel.querySelector('zuv-tree')?.classList.add('zuv-in-dialog'));
  const extras =
    (panel.querySelector('zuv-searchbar') ? SEARCH_BAR : 0) +
    (panel.querySelector('zuv-dialog-footer') ? FOOTER : 0) +
    PADDING;
  // Rows beyond the twelfth add no height. Twenty rows with a footer and no search bar give 70 +
  // 16 + 12 * 44 = 614.
  const rows = Math.min(panel.querySelectorAll('zuv-tree-item').length, MOST_ROWS);
  const height = extras + rows * ROW;
  panel.style.height = height < window.innerHeight ? `${height}px` : 'calc(100% - 32px)';
}

export const dialogEnterAnimation: AnimationBuilder = async (AnimationClass, dialog) => {
  sizeTreeDialog(dialog);
  return new AnimationClass()
    .addElement(dialog)
    .easing('cubic-bezier(0.36,0.66,0.04,1)')
    .duration(280)
    .afterAddClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(dialog.querySelector(':scope > zuv-backdrop')).fromTo('opacity', 0.01, 0.32))
    .add(
      new AnimationClass()
        .addElement(dialog.querySelector('.dialog-wrapper'))
        .fromTo('opacity', 0.01, 1)
        .fromTo('translateY', '0px', '0px'),
    );
};

/**
 * The backdrop starts from 0.32, the opacity at which the enter animation left it. Losing the
 * class at the end takes the dialog out of `getPresentedOverlays`.
 */
export const dialogLeaveAnimation: AnimationBuilder = async (AnimationClass, dialog) =>
  new AnimationClass()
    .addElement(dialog)
    .easing('cubic-bezier(0.47,0,0.745,0.715)')
    .duration(200)
    .afterRemoveClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(dialog.querySelector(':scope > zuv-backdrop')).fromTo('opacity', 0.32, 0))
    .add(new AnimationClass().addElement(dialog.querySelector('.dialog-wrapper')).fromTo('opacity', 0.99, 0));
