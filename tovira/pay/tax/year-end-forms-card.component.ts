/*
 * Lists the employee's year-end forms, up to an optional limit, and opens the PDF of the one
 * tapped. It dispatches the load itself when it starts, then draws the list, its loading state and
 * its errors from the store. The country code affects only the wording and the page behind the
 * link to all forms; it doesn't filter what is listed.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { PayPdfService } from '../shared/pay-pdf.service';
import type { YearEndForm } from './tax-forms-api';
import { LoadYearEndFormPdf, LoadYearEndForms } from './tax-forms.actions';
import { getYearEndFormPdf, getYearEndForms } from './tax-forms.slice';

/** The newest year-end forms, or all of them; a tap shows one. */
@Component({
  selector: 'pla-year-end-forms-card',
  imports: [PlaSharedModule],
  template: `
    <pla-section>
      <pla-section-heading [label]="formTitle() | translate" [actions]="actions()" />
      @if (all().loaded && !all().error && !yearEndForms().length) {
        <div class="pla-surface">
          <p class="pla-note">
            {{ 'mobile.tax.noFormsAvailable' | translate: { formTitle: formTitle() | translate } }}
          </p>
        </div>
      } @else {
        <pla-infinite-list
          messageWrapInCard
          lines="full"
          lblErrorToken="mobile.tax.formsDidntLoad"
          [items]="yearEndForms()"
          [state]="all()"
          (reload)="load()">
          @for (form of yearEndForms(); track form.id) {
            <zuv-list-item (zuvListItemClicked)="yearEndFormPdf(form)">
              <p class="zuv-line-primary">{{ form.formType }} {{ form.year }}</p>
              <p class="zuv-line-tertiary">{{ form.companyName }}</p>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </pla-infinite-list>
      }
    </pla-section>
  `,
})
export class YearEndFormsCard implements OnInit {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly pdfs = inject(PayPdfService);

  readonly countryCode = input.required<string>();
  /** How many forms it lists at most. */
  readonly limit = input<number>();

  /**
   * Any country other than the USA gets the wording and the page for slips.
   */
  private readonly isUsa = computed(() => this.countryCode() === 'USA');
  protected readonly formTitle = computed(() => (this.isUsa() ? 'mobile.tax.titleW2' : 'pellora.YearEndSlips'));
  /**
   * The note that there are no forms needs `loaded` without an error; until then the list shows
   * its own state.
   */
  protected readonly all = this.store.selectSignal(getYearEndForms);
  /**
   * Without a limit, `slice` gets undefined as its end and keeps all forms. The value must be an
   * array even before the load.
   */
  protected readonly yearEndForms = computed(() => this.all().value.slice(0, this.limit()));
  /**
   * The link appears only if the limit cuts something off: with 5 forms and a limit of 3 it does,
   * with 3 forms it doesn't.
   */
  protected readonly actions = computed(() =>
    this.all().value.length > this.yearEndForms().length
      ? [
          viewAllAction(
            () => this.gotoYearEndForms(),
            this.isUsa() ? 'mobile.tax.viewAllYearEndForms' : 'mobile.tax.viewAllYearEndSlips',
          ),
        ]
      : [],
  );

  ngOnInit(): void {
    this.load();
  }

  /**
   * The company is named only if type and year don't identify the form. Two W-2 forms of 2023 are
   * titled "W-2 2023, " and the company; a single one is just "W-2 2023". The check covers all
   * forms, including those beyond the limit.
   */
  yearEndFormPdf({ id, formType, year, companyName }: YearEndForm): void {
    const isOnly = this.all().value.filter(form => form.formType === formType && form.year === year).length === 1;
    void this.pdfs.show({
      title: [`${formType} ${year}`, !isOnly && companyName].filter(Boolean).join(', '),
      pdf$: this.store.select(getYearEndFormPdf(id)),
      // The PDF comes back through the store, where `pdf$` selects it by the same id.
      load: () => this.store.dispatch(LoadYearEndFormPdf({ id })),
    });
  }

  gotoYearEndForms(): void {
    this.navigation.forward(this.isUsa() ? 'YearEndFormsPageUSA' : 'YearEndFormsPageCanada');
  }

  /**
   * Also runs when the list asks for a reload, such as after an error.
   */
  protected load(): void {
    this.store.dispatch(LoadYearEndForms());
  }
}
