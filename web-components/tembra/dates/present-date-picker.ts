import { type DismissDetail, eventToPromise, whenReady } from '../overlays/manager';
import { assertHTMLElement, getTabbableBounds, hasProperty } from '../utils';
import { getPickerTitle } from './date-language';
import { fullScreenQuery, popoverQuery } from './picker-screens';

const FOCUS_DELAY = 100;

/** Properties of `zuv-date-picker`; other keys are ignored. */
export interface DatePickerOptions {
  /** A modal also where there is room for a popover. */
  useModal?: boolean;
  isRange?: boolean;
  heading?: string;
  [property: string]: unknown;
}

/** The `data` with which the overlay closes after Done or Clear. */
export interface DatePickerResult {
  data?: string | string[] | null;
  done: true;
}

export interface DatePickerCallbacks {
  onWillOpen?: (detail: unknown) => void;
  onDidOpen?: () => void;
  onWillClose?: (detail: DismissDetail) => void;
  onDidClose?: () => void;
}

/** The popover opens beside the target; a modal closes with the target's page. */
export interface DatePickerAnchor {
  target: EventTarget | null;
}

/** The picker that is about to open. It waits for its elements' files, which never arrive without a network. */
let coming: { overlay: HTMLElement; isReady: boolean } | undefined;

/**
 * Shows a date picker in a popover, or in a modal on a small screen. The overlay leaves the page when it has closed.
 * It takes the place of one that still waits for its files, so that the next tap asks for them again.
 */
export async function presentDatePicker(
  options: DatePickerOptions,
  onWillOpen?: DatePickerCallbacks['onWillOpen'],
  onDidOpen?: DatePickerCallbacks['onDidOpen'],
  onWillClose?: DatePickerCallbacks['onWillClose'],
  onDidClose?: DatePickerCallbacks['onDidClose'],
  event: DatePickerAnchor | null = null,
  onDateSelected: ((date: string) => void) | null = null,
  matchWidth = false,
): Promise<void> {
  if (coming?.isReady) return;
  coming?.overlay.remove();
  const picker = document.createElement('zuv-date-picker');
  const modal = options.useModal || !popoverQuery.matches ? createModal(options) : undefined;
  const overlay = modal ?? createPopover(event?.target, onDateSelected, matchWidth);

  for (const [name, value] of Object.entries(options)) {
    if (value !== undefined && hasProperty(picker, name)) Object.assign(picker, { [name]: value });
  }
  overlay.classList.add('zuv-date-picker');
  overlay.setAttribute('aria-label', options.heading ?? getPickerTitle(options.isRange));
  // The focus goes straight to the calendar: focusing an input first would open the phone's keyboard.
  overlay.disableInitialFocus = true;
  const finish = async (data: DatePickerResult['data']) => void (await overlay.dismiss({ data, done: true }));
  picker.doneHandler = finish;
  if (!options.isRange) picker.clearHandler = () => finish(null);
  overlay.append(picker);
  document.body.append(overlay);

  const when = <T>(modalEvent: string, popoverEvent: string) =>
    eventToPromise<T>(overlay, modal ? modalEvent : popoverEvent);
  void when('zuvModalWillPresent', 'zuvPopoverWillPresent').then(onWillOpen);
  void when('zuvModalDidPresent', 'zuvPopoverDidPresent').then(() => {
    onDidOpen?.();
    if (modal) settleModal(modal);
    setTimeout(() => void picker.focusCalendar(), FOCUS_DELAY);
  });
  void when<DismissDetail>('zuvModalWillDismiss', 'zuvPopoverWillDismiss').then(onWillClose);
  void when('zuvModalDidDismiss', 'zuvPopoverDidDismiss').then(() => {
    onDidClose?.();
    overlay.remove();
  });

  const own = { overlay, isReady: false };
  coming = own;
  await Promise.all([whenReady(overlay), whenReady(picker)]);
  // The picker counts as ready even if the file of its button group is missing, and its buttons would stay hidden.
  await Promise.all([...picker.querySelectorAll('zuv-toolbar')].map(whenReady));
  if (coming !== own) return;
  own.isReady = true;
  try {
    await (modal ? modal.present((event ?? undefined) as Event | undefined) : overlay.present());
  } finally {
    coming = undefined;
  }
}

function createModal(options: DatePickerOptions): HTMLZuvModalElement {
  if (fullScreenQuery.matches) options['isFullScreen'] = true;
  return Object.assign(document.createElement('zuv-modal'), {
    isFullScreen: fullScreenQuery.matches,
    disableAppend: true,
    dismissOnPopstate: true,
    keyboardClose: false,
    trapFocus: true,
  });
}

function settleModal(modal: HTMLZuvModalElement): void {
  const panel = modal.querySelector<HTMLElement>('.modal-wrapper');
  if (panel) panel.style.overflow = 'visible';
  const { firstTabbable, lastTabbable } = getTabbableBounds(modal);
  modal.firstChildElement = firstTabbable;
  modal.lastChildElement = lastTabbable;
}

function createPopover(
  anchor: unknown,
  onDateSelected: ((date: string) => void) | null,
  matchWidth: boolean,
): HTMLZuvPopoverElement {
  assertHTMLElement(anchor);
  const popover = Object.assign(document.createElement('zuv-popover'), {
    targetSource: anchor,
    type: 'custom',
    disableFullScreenOnBreakpoint: true,
  });
  if (matchWidth) {
    const { width, height } = getComputedStyle(anchor);
    popover.offset = -parseInt(height, 10);
    popover.style.width = width;
  }
  if (onDateSelected) {
    popover.addEventListener('zuvDateSelected', event => onDateSelected((event as CustomEvent).detail.date));
  }
  return popover;
}
