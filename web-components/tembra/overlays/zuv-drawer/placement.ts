import { transitionDurationForDistance, transitionEndEventName } from '../../utils';

interface DrawerMove {
  position: string;
  open: boolean;
  isFullScreen: boolean;
  /** Placed relative to the window instead of the frame around the drawer. */
  isFixed: boolean;
  animate: boolean;
}

/** The transform of a closed drawer, by position. */
const AWAY: Record<string, string | undefined> = {
  left: 'translateX(-100%)',
  right: 'translateX(100%)',
  top: 'translateY(-100%)',
  bottom: 'translateY(100%)',
};

/** How many ms after its duration a transition counts as finished if it hasn't sent an end event. */
const GRACE = 100;

export function isHorizontal(position: string): boolean {
  return position === 'left' || position === 'right';
}

/** Moves the drawer in or out. Without animation, everything is done when this returns. */
export function applyDrawerPlacement(drawer: HTMLElement, move: DrawerMove, done: () => void): void {
  const { position, open, isFullScreen, isFixed, animate } = move;
  const { style } = drawer;
  const away = AWAY[position] ?? '';
  const distance = measureDistance(drawer, move);
  const duration = transitionDurationForDistance(distance);

  if (isFullScreen && open) style.minWidth = style.minHeight = '100%';
  style.position = isFixed ? 'fixed' : 'absolute';
  style.transition = animate ? `transform ${duration}ms cubic-bezier(0, 0, 0.2, 1) 0ms` : 'none';
  style.visibility = '';
  style.opacity = animate || open ? '1.0' : '0';
  style.pointerEvents = open ? 'auto' : 'none';
  style.transform = open ? away.replace(/-?100/, '0') : away;

  const finish = () => {
    style.transition = style.minWidth = style.minHeight = '';
    style.visibility = open ? '' : 'hidden';
    if (open) style.transform = '';
    done();
  };
  if (animate) return afterTransition(drawer, duration + GRACE, finish);
  // The style sheet's own transition would take over from where the drawer was before.
  drawer.getBoundingClientRect();
  finish();
}

function measureDistance(drawer: HTMLElement, { position, isFullScreen }: DrawerMove): number {
  const { width, height } = isFullScreen
    ? { width: window.innerWidth, height: window.innerHeight }
    : drawer.getBoundingClientRect();
  return isHorizontal(position) ? width : height;
}

/** A drawer that isn't displayed, or is already in place, has no transition and sends no end event. */
function afterTransition(drawer: HTMLElement, atMost: number, finish: () => void): void {
  const name = transitionEndEventName(drawer);
  const end = () => {
    clearTimeout(timer);
    drawer.removeEventListener(name, hear);
    finish();
  };
  // Ignore the transitions of its children and of its own size, which also arrive here.
  const hear = (event: Event) => {
    if (event.target === drawer && (event as TransitionEvent).propertyName === 'transform') end();
  };
  const timer = setTimeout(end, atMost);
  drawer.addEventListener(name, hear);
}
