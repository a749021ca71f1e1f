import { forceUpdate } from '@stencil/core';
import { popoverController } from '../overlays/manager';
import { ScreenBreakpoint } from '../utils';
import { type ListListeners, ListOpener, type ListOverlay } from './list-opener';

const OPENING_KEYS = ['Enter', ' ', 'ArrowUp', 'ArrowDown'];

/** Whether the window has room for a list beside its field. On narrow screens it opens in a dialog. */
export const isWide = () => window.innerWidth >= ScreenBreakpoint.S;

interface FieldListeners extends ListListeners<ListOverlay> {
  focused(): unknown;
  /** The focus has left both the field and its list. */
  blurred?(): unknown;
}

/**
 * The list of a field. It also handles what such fields have in common: which keys open the list, when the field has
 * the focus, and whether the list opens beside the field or in a dialog. The field is rendered again when `isOpen` or
 * `hasFocus` changes.
 */
export class ListField extends ListOpener<ListOverlay> {
  /** Focus in the open list counts as focus in the field. */
  hasFocus = false;
  /** On a narrow screen, the field renders a dialog with this number as its key, a new one each time. 0 means none. */
  dialogNumber = 0;
  private dialogCount = 0;
  private onRendered?: () => void;

  constructor(
    private readonly getField: () => HTMLElement,
    private readonly fieldListeners: FieldListeners,
  ) {
    super({
      ...fieldListeners,
      closed: wasOpen => {
        fieldListeners.closed?.(wasOpen);
        this.dialogNumber = 0;
        this.changed();
        if (wasOpen && !getField().matches(':focus')) this.blur();
      },
    });
  }

  /** Whether a key that went down opens the list. It may still be down from choosing in the list. */
  isOpenedBy(event: KeyboardEvent): boolean {
    if (event.target !== this.getField() || !OPENING_KEYS.includes(event.key)) return false;
    event.preventDefault();
    return !event.repeat;
  }

  /** Call it when the field gets the focus. */
  focus(): void {
    if (this.hasFocus) return;
    this.hasFocus = true;
    this.fieldListeners.focused();
    this.changed();
  }

  /** Call it when the field loses the focus. */
  blur(): void {
    if (this.isOpen || !this.hasFocus) return;
    this.hasFocus = false;
    this.fieldListeners.blurred?.();
    this.changed();
  }

  /** A popover beside the field, still hidden. */
  createPopover(options: Partial<HTMLZuvInteractivePopoverElement>): HTMLZuvInteractivePopoverElement {
    const field = this.getField();
    return popoverController.add({
      contentType: 'select',
      cssClass: ['zuv-menu', 'zuv-match-width'],
      targetSource: field.closest<HTMLElement>('zuv-item') ?? field,
      ...options,
    });
  }

  /** Has the field render its dialog, which stays hidden. */
  async renderDialog(): Promise<HTMLZuvDialogElement> {
    const find = () => this.getField().querySelector<HTMLZuvDialogElement>(':scope > zuv-dialog');
    const former = find();
    const number = ++this.dialogCount;
    this.dialogNumber = number;
    for (;;) {
      const rendered = new Promise<void>(resolve => (this.onRendered = resolve));
      this.changed();
      await rendered;
      if (this.dialogNumber !== number) throw new Error('The list was closed before its dialog was rendered.');
      const dialog = find();
      // After a second tap, the render for the first one may end only now.
      if (dialog && dialog !== former) return dialog;
    }
  }

  /** Call it after each render of a field with a dialog. */
  rendered(): void {
    this.onRendered?.();
  }

  protected override changed(): void {
    forceUpdate(this.getField());
  }
}
