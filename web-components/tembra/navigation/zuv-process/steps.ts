// The steps are read from the rendered tree: `children` and similar lists show only what the page put in.
export type Step = HTMLZuvProcessItemElement;

export const isStep = (element?: Element | null): element is Step => element?.localName === 'zuv-process-item';

export const isExpansion = (element?: Element | null): element is HTMLZuvExpansionContentElement =>
  element?.localName === 'zuv-expansion-content';

export const isHidden = (element: Element): boolean => getComputedStyle(element).visibility === 'hidden';

export const stepsIn = (element: Element): Step[] => Array.from(element.querySelectorAll('zuv-process-item'));

/** The expansion content around a sub-step, whether or not that has rendered its wrapper. */
export const expansionAround = ({ parentElement }: Element) =>
  [parentElement, parentElement?.parentElement].find(isExpansion);

/** What counts as a step: no group header of a non-linear process, and no hidden sub-step of a linear one. */
export const countedSteps = (inside: Element, isNonLinear: boolean): Step[] =>
  stepsIn(inside).filter(step =>
    isNonLinear ? !isExpansion(step.nextElementSibling) : !(expansionAround(step) && isHidden(step)),
  );

/** Whether no line leads on from the step: nothing follows it, or a heading does. */
export function endsItsRun(step: Step): boolean {
  const [next, around] = [step.nextElementSibling, expansionAround(step)];
  if (!next) return !isStep(around?.nextElementSibling);
  const following = isExpansion(next) ? next.nextElementSibling : next;
  return !following || following.localName === 'zuv-label';
}
