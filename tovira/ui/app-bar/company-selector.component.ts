/*
 * Shows the name of the selected company as a button and offers the others in a menu. The name is
 * derived from the inputs, and without a name no button is drawn. A choice is only emitted through
 * `companySelected`: the parent has to pass it back as `selectedCompanyId` before the shown name
 * changes.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { ActionMenuService } from '../option-selector/action-menu.service';

interface SelectableCompany {
  id: string;
  name: string;
}

/** Shows the selected company under the app bar's title. A tap opens the list of companies. */
@Component({
  selector: 'pla-company-selector',
  imports: [ZuvIcon],
  template: `
    @if (shownName(); as name) {
      <button
        type="button"
        aria-haspopup="dialog"
        [attr.aria-label]="name"
        [disabled]="disabled()"
        (click)="showModal()">
        <span>{{ name }}</span>
        @if (!disabled()) {
          <zuv-icon name="expand-more" color="currentColor" />
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      background: var(--pla-header);
      color: var(--pla-on-header);
    }

    button {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
      min-height: 40px;
      margin: 0 var(--pla-gap) var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_04) var(--pla-gap);
      border-radius: 20px;
      background: none;
      color: inherit;
      font: inherit;
      opacity: 1;
    }

    button:enabled {
      padding-inline-end: var(--zuv_ref_spacing_08);
      background: color-mix(in srgb, var(--pla-on-header) 14%, transparent);
      cursor: pointer;
    }

    button:enabled:active {
      background: color-mix(in srgb, var(--pla-on-header) 28%, transparent);
    }

    button:focus-visible {
      outline: 3px solid currentColor;
    }
  `,
})
export class CompanySelectorComponent {
  private readonly menus = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);

  readonly companies = input<readonly SelectableCompany[] | null | undefined>([]);
  /** Empty for all companies. */
  readonly selectedCompanyId = input<string | null>();
  readonly showAllCompaniesOption = input<boolean | null>(false);
  readonly disabled = input<boolean | null>(false);
  /** The chosen company's id; null for all. */
  readonly companySelected = output<string | null>();

  /**
   * Computed lazily, so the text isn't looked up until the option for all companies is needed.
   */
  private readonly allCompanies = computed(() => this.translation.instant('mobile.pay.summary.allCompanies'));
  /**
   * With the companies 7 "North" and 9 "South", the id "9" shows "South". An id that isn't in the
   * list, or none, shows the text for all companies if that option is on; otherwise the result is
   * null.
   */
  protected readonly shownName = computed(
    () =>
      this.companies()?.find(({ id }) => id === this.selectedCompanyId())?.name ??
      (this.showAllCompaniesOption() ? this.allCompanies() : null),
  );

  async showModal(): Promise<void> {
    // The template's button is already disabled then, but this method is public and can be called
    // directly.
    if (this.disabled()) return;
    // Its id is null because undefined, the result without a choice, must stay distinguishable
    // from it.
    const all = this.showAllCompaniesOption() ? [{ id: null, name: this.allCompanies() }] : [];
    // The entry for all companies comes first. `||` turns an empty or missing id into null, which
    // equals that entry's `uid`; with `??`, an empty id would match no entry.
    const chosen = await this.menus.show({
      title: this.translation.instant('mobile.pay.benefits.companySelector'),
      menuOptions: [...all, ...(this.companies() ?? [])].map(({ id, name }) => ({ title: name, uid: id })),
      selected: this.selectedCompanyId() || null,
    });
    // Null stands for all companies.
    if (chosen !== undefined) this.companySelected.emit(chosen);
  }
}
