import {
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { ZuvButton, ZuvIcon, ZuvSearchbar } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import type { PhoneWindow } from '@plugins/phone-plugins';

/** Debounce time in ms. */
export const SEARCH_DEBOUNCE_TIME = 400;

/** A search field with an optional filter button. Put it into the header, below the app bar. */
@Component({
  selector: 'pla-search-bar',
  imports: [TranslatePipe, ZuvButton, ZuvIcon, ZuvSearchbar],
  template: `
    @let placeholder = placeHolderKey() || 'pellora.Search' | translate;
    <div role="search">
      <zuv-searchbar
        #field
        roundedBorder
        [debounce]="debounce()"
        [placeholder]="placeholder"
        [inputAriaLabel]="placeholder"
        (zuvChange)="onSearchInput($event)"
        (zuvClear)="hideKeyboard()"
        (focusin)="focus.emit($event)"
        (focusout)="blur.emit($event)" />
      @if (filterEnabled()) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="'mobile.filter.filters' | translate"
          (zuvMenuTrigger)="showFilter.emit()">
          <zuv-icon slot="icon-only" name="filter" />
        </zuv-button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      background: var(--zuv_sys_color_surface_light);
    }

    div {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      max-width: var(--pla-column);
      margin-inline: auto;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }

    zuv-searchbar {
      flex: 1;
      min-width: 0;
    }
  `,
})
export class SearchBarComponent {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly field = viewChild.required<unknown, ElementRef<HTMLZuvSearchbarElement>>('field', {
    read: ElementRef,
  });

  readonly query = input<string | null | undefined>(null);
  readonly placeHolderKey = input<string | null>();
  readonly filterEnabled = input(true, { transform: booleanAttribute });
  readonly debounce = input(SEARCH_DEBOUNCE_TIME);
  /** The user has changed the text. The new text is `event.detail.value`. */
  readonly inputChanged = output<CustomEvent<{ value: string }>>();
  readonly showFilter = output();
  readonly blur = output<FocusEvent>();
  readonly focus = output<FocusEvent>();

  /** The last text that the page has received or set. */
  private known = '';
  /** Emitted texts that the page may still pass back as `query`, oldest first. */
  private readonly reported: string[] = [];

  constructor() {
    afterRenderEffect(() => {
      const query = this.query() ?? '';
      // If the page passes back a text that the user typed, don't write it into the field: the user may have continued
      // typing.
      const position = this.reported.indexOf(query.trim());
      this.reported.splice(0, position < 0 ? this.reported.length : position + 1);
      if (position < 0) this.field().nativeElement.value = this.known = query;
    });
  }

  setFocus(): Promise<void> {
    return this.field().nativeElement.setFocus();
  }

  protected onSearchInput(event: CustomEvent<{ value: string }>): void {
    const value = event.detail.value ?? '';
    if (value === this.known) return;
    if (value.trim() !== this.known.trim()) this.reported.push(value.trim());
    this.known = value;
    this.inputChanged.emit(event);
  }

  protected hideKeyboard(): void {
    this.page.Keyboard?.hide();
  }
}
