import { forceUpdate } from '@stencil/core';

/** Attributes that a page puts on the button and that take effect on the native button inside. */
export const DELEGATED: readonly string[] = [
  'aria-pressed',
  'aria-checked',
  'aria-expanded',
  'aria-haspopup',
  'aria-hidden',
  'aria-describedby',
  'aria-controls',
  'aria-label',
];

/** One observer for all buttons: a page can hold many. */
const observer = new MutationObserver(changes => {
  for (const button of new Set(changes.map(findChangedButton))) if (button) forceUpdate(button);
});

/** Renders the button again whenever the page changes its label, its icons or one of the attributes above. */
export function followPageChanges(button: HTMLElement): void {
  observer.observe(button, { attributes: true, characterData: true, childList: true, subtree: true });
}

function findChangedButton({ type, target, attributeName }: MutationRecord): Element | null | undefined {
  const element = target instanceof Element ? target : target.parentElement;
  if (type !== 'attributes') return element?.closest('zuv-button');
  // Ignore it when the button itself removes these attributes.
  const isNews =
    attributeName === 'aria-busy' || (DELEGATED.includes(attributeName!) && element?.hasAttribute(attributeName!));
  return isNews && element?.matches('zuv-button') ? element : null;
}
