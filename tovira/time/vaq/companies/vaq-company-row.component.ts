/*
 * Shows the current company of one area and starts a switch. The row only reads the store and
 * dispatches: VaqComponentCompaniesEffects opens the menu, the reducer stores the choice, and the
 * signals then update the name.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import type { VaqProduct } from '../vaq-values';
import {
  ShowVaqCompanySelector,
  currentCompanyIdOf,
  selectVaqComponentCompaniesState,
} from './vaq-component-companies.slice';

/** A row below the app bar that shows the area's current company and lets users who have several switch. */
@Component({
  selector: 'vaq-company-row',
  imports: [PlaSharedModule],
  template: `
    @if (companies().length > 1) {
      <zuv-list-item data-automation="vaq-company" (zuvListItemClicked)="choose()">
        <p class="zuv-line-primary">{{ current()?.name ?? ('mobile.pay.benefits.companySelector' | translate) }}</p>
        <span class="pla-sr-only">{{ 'pellora.Company' | translate }}</span>
        <zuv-icon slot="right" name="expand-more" />
      </zuv-list-item>
    }
  `,
  styles: ':host { display: block; background: var(--zuv_sys_color_surface_light); }',
})
export class VaqCompanyRowComponent {
  private readonly store = inject(Store);
  private readonly state = this.store.selectSignal(selectVaqComponentCompaniesState);

  readonly product = input.required<VaqProduct>();

  /**
   * Empty until the companies are loaded, which hides the row, as does a single company.
   */
  protected readonly companies = computed(() => this.state().companies?.[this.product()] ?? []);
  /**
   * Undefined while nothing is chosen; the template then shows the selector's title instead of a
   * name.
   */
  protected readonly current = computed(() =>
    this.companies().find(({ coId }) => coId === currentCompanyIdOf(this.state(), this.product())),
  );

  protected choose(): void {
    this.store.dispatch(ShowVaqCompanySelector({ product: this.product() }));
  }
}
