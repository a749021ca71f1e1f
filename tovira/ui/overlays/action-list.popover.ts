/*
 * Shows entries as buttons inside an Ionic popover and passes the tapped one to the popover's
 * dismissal, from which the opener learns the choice. The cancel button uses the same way but
 * hands over no entry. The arrow keys move the focus through all buttons, including cancel.
 */
import { Component, ElementRef, Input, inject } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

export interface ActionListItem {
  name: string;
  icon?: string;
  /**
   * Highlights the entry and tells screen readers that it is selected. It can still be tapped like
   * the others.
   */
  selected?: boolean;
}

/** Named entries in a popover, which closes with the chosen one as its data. */
@Component({
  selector: 'pla-action-list-popover',
  imports: [TranslatePipe, ZuvIcon],
  template: `
    @if (title) {
      <h2>{{ title }}</h2>
    }
    <div role="listbox" [attr.aria-label]="title || ('mobile.common.more' | translate)">
      @for (item of items; track $index) {
        <button
          type="button"
          role="option"
          [attr.aria-selected]="!!item.selected"
          (click)="close(item)"
          (keydown)="moveFocus($event)">
          @if (item.icon) {
            <zuv-icon [name]="item.icon" color="currentColor" />
          }
          {{ item.name }}
        </button>
      }
    </div>
    @if (showCancel && !hideCancel) {
      <button type="button" (click)="close()" (keydown)="moveFocus($event)">
        <zuv-icon name="close" color="currentColor" />
        {{ 'pellora.Cancel' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
      padding-block: var(--zuv_ref_spacing_08);
    }

    h2 {
      margin: var(--zuv_ref_spacing_08) var(--pla-gap);
      color: var(--pla-quiet);
      font-size: 0.875rem;
      font-weight: 600;
    }

    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }

    zuv-icon {
      flex: none;
      color: var(--ion-color-primary);
    }

    button:hover,
    [aria-selected='true'] {
      background: var(--pla-tint);
    }

    button:focus-visible {
      outline: var(--pla-focus);
      outline-offset: -3px;
    }
  `,
})
export class ActionListPopover {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  // Plain fields: the popover assigns them.
  @Input() title?: string;
  @Input() items: readonly ActionListItem[] = [];
  @Input() showCancel = false;
  /**
   * Takes precedence over `showCancel`.
   */
  @Input() hideCancel = false;

  close(item?: ActionListItem): void {
    // Without an entry, the popover's data is undefined, which is how the opener can tell
    // cancelling from a choice. Outside an `ion-popover`, nothing happens.
    void this.host.closest('ion-popover')?.dismiss(item);
  }

  protected moveFocus(event: KeyboardEvent): void {
    // Other keys have no step and leave the method before `preventDefault`, so Enter, Space and
    // Tab keep working as usual.
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    // Otherwise the arrow keys would scroll as well.
    event.preventDefault();
    // Read anew for each key press, because the entries and the cancel button depend on the
    // inputs. The order is that of the template, with cancel last.
    const buttons = [...this.host.querySelectorAll('button')];
    // Wraps around at both ends. With three buttons, down from the last gives 3 % 3 = 0, the
    // first; up from the first gives -1 % 3 = -1, which `at` takes as the last.
    buttons.at((buttons.indexOf(event.target as HTMLButtonElement) + step) % buttons.length)?.focus();
  }
}
