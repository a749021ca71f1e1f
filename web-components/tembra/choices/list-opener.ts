import { type DismissDetail, whenReady } from '../overlays/manager';
import { findPressedChoice } from './pressed-row';

/** Shows a list of choices: a popover beside its control, or a dialog on a narrow screen. */
export type ListOverlay = HTMLZuvInteractivePopoverElement | HTMLZuvDialogElement;

export interface ListListeners<Overlay> {
  /** The list is in place. */
  opened?(overlay: Overlay): unknown;
  /** The list begins to close, and the focus is back. `data` holds the choice; without it nothing was chosen. */
  closing?(detail: DismissDetail): unknown;
  /** The list is gone. `wasOpen` is false if it never appeared, because its files were missing. */
  closed?(wasOpen: boolean): unknown;
}

interface Attempt<Overlay> {
  /** The list before has closed, and `create` was called. */
  hasBegun?: boolean;
  overlay?: Overlay;
  /** Ends the call that began the attempt. */
  finish: (overlay?: Overlay | Promise<Overlay | undefined>) => void;
}

/**
 * Opens and closes the list of a control, one at a time. The files of its elements are loaded when they are first
 * needed, and may not arrive. So a list that hasn't appeared yet gives way to the next tap, whose new elements ask for
 * them again.
 */
export class ListOpener<Overlay extends ListOverlay> {
  /** The list's overlay, also while it waits for its files and while it closes. */
  overlay?: Overlay;
  /** From when the list appears until it begins to close. */
  isOpen = false;
  private attempt?: Attempt<Overlay>;
  private closed: Promise<void> = Promise.resolve();

  constructor(private readonly listeners: ListListeners<Overlay>) {}

  /** The list will appear as soon as its files have loaded. */
  get isOpening(): boolean {
    return !!this.attempt;
  }

  /**
   * Resolves once the list is in place, or to undefined if it was closed before. Does nothing while it is open.
   * @param create makes the overlay, which stays hidden
   * @param event its target gets the focus back
   */
  open(create: () => Overlay | Promise<Overlay>, event?: Event): Promise<Overlay | undefined> {
    if (this.isOpen) return Promise.resolve(this.overlay);
    const earlier = this.attempt;
    const opened = new Promise<Overlay | undefined>((resolve, reject) => {
      const attempt = { finish: resolve };
      this.attempt = attempt;
      this.show(attempt, create, event).then(resolve, reject);
    });
    if (earlier) {
      earlier.finish(opened);
      this.discard(earlier);
    }
    return opened;
  }

  async close(): Promise<void> {
    const { attempt } = this;
    if (!attempt) return void (this.isOpen && (await this.overlay?.dismiss()));
    this.attempt = undefined;
    attempt.finish();
    this.discard(attempt);
  }

  /** Called when `isOpen` has changed. */
  protected changed(): void {}

  private async show(attempt: Attempt<Overlay>, create: () => Overlay | Promise<Overlay>, event?: Event) {
    // A list that is just closing has to be gone first.
    await this.closed;
    if (this.attempt !== attempt) return undefined;
    attempt.hasBegun = true;
    try {
      const made = create();
      const overlay = made instanceof Promise ? await made : made;
      if (this.attempt !== attempt) return undefined;
      attempt.overlay = overlay;
      this.overlay = overlay;
      await whenReady(overlay);
      if (this.attempt !== attempt) return undefined;
      this.follow(overlay);
      await overlay.present(event);
      if (this.isOpen && this.overlay === overlay) await this.listeners.opened?.(overlay);
      return overlay;
    } catch (error) {
      if (this.attempt === attempt) {
        this.attempt = undefined;
        this.discard(attempt);
      }
      throw error;
    }
  }

  private discard({ hasBegun, overlay }: Attempt<Overlay>): void {
    if (!hasBegun) return;
    // A dialog belongs to the field that has rendered it.
    if (overlay?.localName !== 'zuv-dialog') overlay?.remove();
    this.end(overlay, false);
  }

  private follow(overlay: Overlay): void {
    const listen = (names: string[], react: (detail: DismissDetail) => void, capture = false) => {
      for (const name of names) {
        const reactToOwn = (event: Event) => event.target === overlay && react((event as CustomEvent).detail);
        overlay.addEventListener(name, reactToOwn, { capture });
      }
    };
    const appear = () => {
      this.attempt = undefined;
      this.isOpen = true;
      this.changed();
    };
    // In the capture phase: the overlay takes the focus with the same event, and the control must know why.
    listen(['zuvPopoverWillPresent', 'zuvDialogWillPresent'], appear, true);
    let finish: () => void;
    listen(['zuvPopoverWillDismiss', 'zuvDialogWillDismiss'], ({ data, role }) => {
      this.isOpen = false;
      this.closed = new Promise(resolve => (finish = resolve));
      this.listeners.closing?.({ data: data ?? findPressedChoice(overlay, role), role });
      this.changed();
    });
    listen(['zuvPopoverDidDismiss', 'zuvDialogDidDismiss'], () =>
      // A popover takes its content out of the page as its last step.
      setTimeout(() => {
        this.end(overlay, true);
        finish();
      }),
    );
  }

  private end(overlay: Overlay | undefined, wasOpen: boolean): void {
    if (this.overlay === overlay) this.overlay = undefined;
    this.listeners.closed?.(wasOpen);
  }
}
