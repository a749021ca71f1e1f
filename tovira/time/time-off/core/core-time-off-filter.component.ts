/*
 * Edits a filter in a form and closes with just the fields that were narrowed down. The opener
 * supplies the current filter and whether status applies; ngOnInit copies them into the form. An
 * extra option stands for no restriction and exists only inside the form, since it is added on the
 * way in and removed on the way out. Plan options come from the store and are loaded if none are
 * known.
 */
import { Component, computed, inject, type OnInit } from '@angular/core';
import { NonNullableFormBuilder } from '@angular/forms';
import { Store } from '@ngrx/store';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type SelectorOption } from '@tovira/ui/option-selector';
import { REQUEST_STATUSES } from '../request-status.component';
import type { CoreTimeOffFilter } from './core-time-off-api';
import { LoadCorePtoPlans, selectCorePlans } from './core-time-off.slice';

/**
 * Marks a field as unrestricted. It must never leave the form, as the filter expresses the same by
 * leaving the field out.
 */
const ALL = 'ALL';

const oneOrAll = (options: SelectorOption[]) => ({
  mode: SelectorMode.SINGLE_SELECT,
  options: [{ value: ALL, label: { translationKey: 'mobile.core.pto.filter.all' } }, ...options],
});

/** A modal that closes with the chosen filter. */
@Component({
  selector: 'core-time-off-filter',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'mobile.filter.filters' | translate" [submitLabel]="'pellora.Apply' | translate">
      <form [formGroup]="form" (ngSubmit)="apply()">
        <pla-form-item>
          <pla-select
            formControlName="planCode"
            [label]="'vaq.toa.page.timeOff.history.labels.timeOffType' | translate"
            [config]="plans()" />
        </pla-form-item>
        @if (hasStatus) {
          <pla-form-item>
            <pla-select formControlName="status" [label]="'pellora.Status' | translate" [config]="statuses" />
          </pla-form-item>
        }
        <pla-form-item>
          <pla-select formControlName="year" [label]="'pellora.Year' | translate" [config]="years" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class CoreTimeOffFilterComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly submission = new FormSubmission();
  private readonly knownPlans = this.store.selectSignal(selectCorePlans);

  /**
   * These two are set by the opener and must be in place before ngOnInit reads the filter.
   */
  filter: CoreTimeOffFilter = {};
  hasStatus = false;

  /**
   * The status control exists even when its field is hidden. It then keeps ALL, unless the given
   * filter has a status, and apply() drops it.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ planCode: ALL, status: ALL, year: ALL });
  /**
   * Computed, so the options appear once the plans arrive. Only the first plan of each code is
   * kept: with the codes A, B, A the third finds its code at index 0, not 2, and is left out. The
   * option therefore shows the first plan's name.
   */
  protected readonly plans = computed(() =>
    oneOrAll(
      // The server filters by code, which the plans of several companies may share.
      this.knownPlans()
        .filter(({ planCode }, index, all) => all.findIndex(one => one.planCode === planCode) === index)
        .map(({ planCode, planName }) => ({ value: planCode, label: { value: planName } })),
    ),
  );
  protected readonly statuses = oneOrAll(
    ['Pending', 'Approved', 'Denied', 'Cancelled'].map(value => ({
      value,
      label: { translationKey: REQUEST_STATUSES[value]?.key },
    })),
  );
  /** From next year back to the earliest year in which a request may start. */
  protected readonly years = oneOrAll(
    [1, 0, -1, -2, -3]
      .map(later => String(new Date().getFullYear() + later))
      .map(value => ({ value, label: { value } })),
  );

  /**
   * setValue throws unless it gets a value for every control, so absent fields are filled with
   * ALL.
   */
  ngOnInit(): void {
    const { planCode = ALL, status = ALL, year = ALL } = this.filter;
    this.form.setValue({ planCode, status, year });
    if (!this.knownPlans().length) this.store.dispatch(LoadCorePtoPlans());
  }

  /**
   * A plan code A with status and year left at ALL gives { planCode: 'A' }. If everything is ALL
   * the result is an empty object, which is still truthy, so the opener applies it and clears the
   * filter.
   */
  protected apply(): void {
    const chosen = Object.entries(this.form.getRawValue()).filter(([, value]) => value !== ALL);
    void this.submission.close(Object.fromEntries(chosen));
  }
}
