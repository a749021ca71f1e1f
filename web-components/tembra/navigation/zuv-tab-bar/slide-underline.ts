import { transitionEndEventName, prefersReducedMotion } from '../../utils';

/** The two side margins of an underline, in px. */
const MARGINS = 8;
/** Slightly longer than the transition, which sends no end event if the bar is hidden meanwhile. In ms. */
const LONGEST_SLIDE = 350;

/**
 * Slides the underline of the selected tab, or the bar beside an entry of a column, to the target, then calls `done`
 * and resets the underline. Returns a function that ends the slide at once, or nothing if it has already ended.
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
