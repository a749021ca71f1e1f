/** Whether the user has asked the device for less movement on the screen. */
export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** The name of the event that reports the end of a CSS transition on the element. */
export function transitionEndEventName(element: HTMLElement): string {
  return 'transition' in element.style ? 'transitionend' : 'webkitTransitionEnd';
}

/** How long a drawer takes for a distance in px, in ms: longer for greater distances, up to a limit. */
export function transitionDurationForDistance(distance: number): number {
  return Math.round(Math.min(375, 125 + Math.abs(distance) * 0.3));
}

/** Opens a closed container to its natural height over its own height transition, or at once. */
export function animateExpand(container: HTMLElement, animate: boolean, done: () => void): void {
  const { style } = container;
  style.removeProperty('display');
  style.removeProperty('visibility');
  const finish = () => {
    style.height = 'auto';
    done();
  };
  if (!animate) {
    running.get(container)?.abort();
    return finish();
  }
  style.height = '0px';
  const height = container.scrollHeight;
  style.height = `${height}px`;
  afterHeightTransition(container, finish);
}

/** The reverse of `animateExpand`. Nothing inside a closed container can take the focus. */
export function animateCollapse(container: HTMLElement, done: () => void, animate = true): void {
  const { style } = container;
  // A transition needs a length to start from, and the layout to have seen it.
  style.height = `${container.offsetHeight}px`;
  // Not `void container.offsetHeight`, which the minifier drops.
  if (animate) container.getBoundingClientRect();
  style.height = '0px';
  afterHeightTransition(container, () => {
    style.visibility = 'hidden';
    done();
  });
}

const running = new WeakMap<HTMLElement, AbortController>();

/** Runs the step when the height transition ends, or at once if there is none. A newer transition cancels the step. */
function afterHeightTransition(container: HTMLElement, step: () => void): void {
  running.get(container)?.abort();
  const current = new AbortController();
  running.set(container, current);
  const transition = container
    .getAnimations()
    .find(animation => animation instanceof CSSTransition && animation.transitionProperty === 'height');
  const finish = () => {
    if (!current.signal.aborted) step();
  };
  if (transition) void transition.finished.then(finish, finish);
  else finish();
}

/** Shows or hides the shadow of an element that content has scrolled under. */
export function setScrollShadow(element: Element | null | undefined, on: boolean): void {
  element?.classList.toggle('zuv-has-shadow', on);
}
