import { transitionEndEventName, prefersReducedMotion } from '../../utils';

/** The two side margins of an underline, in px. */
const MARGINS = 8;
/** A little over the transition, whose end is never reported when the bar is hidden meanwhile. */
const LONGEST_SLIDE = 350;

/**
 * Moves the underline of the selected tab, or the bar beside an entry of a column, to the target, calls `done` once, and puts the underline back.
 * Gives a function that ends the slide at once, or nothing when it has ended already.
 */
export function slideUnderline(
  target: HTMLElement,
  selected: HTMLElement,
  done: () => void,
  axis: 'X' | 'Y' = 'X',
): (() => void) | undefined {
  const underline = selected.shadowRoot?.querySelector<HTMLElement>('.underline');
  const [from, to] = [selected, target].map(one => (axis === 'X' ? one.clientWidth - MARGINS : one.clientHeight));
  if (!underline || from <= 0 || to <= 0 || prefersReducedMotion()) {
    done();
    return undefined;
  }

  const eventName = transitionEndEventName(underline);
  const endWithTransition = (event: Event) => {
    if ((event as TransitionEvent).propertyName === 'transform') end();
  };
  const end = () => {
    clearTimeout(timer);
    underline.removeEventListener(eventName, endWithTransition);
    done();
    underline.style.transform = '';
  };
  const timer = setTimeout(end, LONGEST_SLIDE);
  underline.addEventListener(eventName, endWithTransition);
  const edge = axis === 'X' ? 'left' : 'top';
  const offset = target.getBoundingClientRect()[edge] - selected.getBoundingClientRect()[edge];
  underline.style.transform = `translate${axis}(${offset}px) scale${axis}(${to / from})`;
  return end;
}
