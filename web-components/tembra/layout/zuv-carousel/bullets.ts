import { KeyCode } from '../../utils';

const ACTIVE = 'swiper-pagination-bullet-active';
/** The bullets that a dynamic row shows. */
const IN_WINDOW = ['', '-prev', '-prev-prev', '-next', '-next-next'].map(place => `.${ACTIVE}${place}`).join();
/** Marks the bullet that Tab reaches. */
const FOCUS_HOLDER = 'swiper-active-focus';

/** What the slider engine draws for each slide. */
export function renderBullet(_index: number, className: string): string {
  return `<span class="${className}" role="button"><span class="inner-bullet"></span></span>`;
}

export function getBullets(row: Element): HTMLElement[] {
  return Array.from(row.querySelectorAll<HTMLElement>('.swiper-pagination-bullet'));
}

/** Makes the active slide's bullet the only one that Tab reaches. */
export function holdFocusAtActiveBullet(row: Element): void {
  for (const bullet of getBullets(row)) {
    const isActive = bullet.classList.contains(ACTIVE);
    setFocusHolder(bullet, isActive);
    if (isActive) bullet.setAttribute('aria-current', 'true');
    else bullet.removeAttribute('aria-current');
  }
}

/** Arrows walk along the bullets, Enter and Space go to the slide of the focused one. */
export function handleBulletKey(event: KeyboardEvent, isDynamic: boolean): void {
  const row = event.currentTarget as Element;
  switch (event.keyCode) {
    case KeyCode.ENTER:
    case KeyCode.SPACE:
      event.preventDefault();
      (event.target as HTMLElement).click();
      break;
    case KeyCode.LEFT:
    case KeyCode.UP:
      moveFocus(row, 'previousElementSibling', isDynamic);
      break;
    case KeyCode.RIGHT:
    case KeyCode.DOWN:
      moveFocus(row, 'nextElementSibling', isDynamic);
      break;
  }
}

function moveFocus(row: Element, side: 'previousElementSibling' | 'nextElementSibling', isDynamic: boolean): void {
  const holder = row.querySelector<HTMLElement>(`.${FOCUS_HOLDER}`);
  const next = holder?.[side] as HTMLElement | null | undefined;
  if (!holder || !next || (isDynamic && !next.matches(IN_WINDOW))) return;
  setFocusHolder(holder, false);
  setFocusHolder(next, true);
  next.focus();
}

function setFocusHolder(bullet: HTMLElement, holds: boolean): void {
  bullet.classList.toggle(FOCUS_HOLDER, holds);
  bullet.tabIndex = holds ? 0 : -1;
}
