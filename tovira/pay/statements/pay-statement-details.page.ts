/*
 * Shows the statement named by the route, with its net pay above tabs of details, and opens its
 * PDF. The data lives in the store: selectors bring in the statement and its failure, while a
 * retry or a PDF request is dispatched as an action whose result comes back through selectors. The
 * template tries the error first, then the statement, and otherwise shows the spinner.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { CompanyDataService } from '@tovira/core/people';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PaidOnPipe } from '../shared/paid-on.pipe';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayPdfService } from '../shared/pay-pdf.service';
import { LoadPayStatementPdf, RefreshPayStatementDetails } from './pay-statements.actions';
import { keyOf } from './pay-statements.service';
import { getFailedDetails, getPayStatement, getPayStatementPdf } from './pay-statements.slice';
import {
  StatementDetailContentComponent,
  tellsTheYear,
  type StatementViewType,
} from './statement-detail-content.component';

@Component({
  selector: 'pla-pay-statement-details-page',
  imports: [PaidOnPipe, PayMoneyPipe, PlaSharedModule, StatementDetailContentComponent],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/pay/statements"
        [pageTitle]="'pellora.PayStatement' | translate"
        [actions]="payStatement() ? actions : []" />
    </ion-header>
    <ion-content>
      @if (error(); as error) {
        <pla-infinite-list
          lblErrorToken="mobile.error.landingErrorMessage"
          [loading]="false"
          [error]="error"
          (reload)="reload()" />
      } @else if (payStatement(); as statement) {
        <pla-display-header>
          <pla-figure [label]="'pellora.MobilePayNet' | translate" [caption]="statement.payDate | paidOn">{{
            statement.netPay | payMoney: statement | async
          }}</pla-figure>
          @if (hasSeveralCompanies$ | async) {
            <p>{{ statement.companyName }}</p>
          }
        </pla-display-header>
        <pla-tabs idPrefix="statement" [(selectedIndex)]="selectedViewIndex">
          @for (config of detailsConfig(); track config.view) {
            <pla-tab
              [label]="config.header | translate"
              [daKey]="config.header"
              [tabindex]="$index === selectedViewIndex() ? 0 : -1">
              <pla-statement-detail-content
                [attr.data-automation]="config.header"
                [viewType]="config.view"
                [payStatement]="statement" />
            </pla-tab>
          }
        </pla-tabs>
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class PayStatementDetailsPage {
  private readonly store = inject(Store);
  private readonly pdfs = inject(PayPdfService);
  private readonly translation = inject(TranslationService);
  private readonly failedDetails = this.store.selectSignal(getFailedDetails);

  /**
   * Read once, so an instance of the page stays with the statement it was opened for. Fields are
   * initialised in order: the selectors below need `statementId`, which needs this.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly statementId = { coid: this.params.get('coid') ?? '', payId: this.params.get('id') ?? '' };
  protected readonly payStatement = this.store.selectSignal(getPayStatement(this.statementId));
  /**
   * A failure counts only while there are no details. Once they are there, a failed refresh leaves
   * the page as it is. Without details, the error also hides a statement that is already known
   * from a list.
   */
  protected readonly error = computed(
    () => !this.payStatement()?.details && this.failedDetails()[keyOf(this.statementId)],
  );
  protected readonly hasSeveralCompanies$ = inject(CompanyDataService).getMyselfMulticompanyStatus();
  /**
   * A position in `detailsConfig`, not a view: 2 is the year to date while that tab is there, and
   * time off when it isn't.
   */
  protected readonly selectedViewIndex = signal(0);
  /**
   * The tab for the year is there until the details have come, and is left out only if
   * `tellsTheYear` then denies them. So there are four tabs at first, and three or four
   * afterwards.
   */
  protected readonly detailsConfig = computed((): { header: string; view: StatementViewType }[] => {
    const details = this.payStatement()?.details;
    return [
      { header: 'pellora.Summary', view: 'summary' },
      { header: 'mobile.pay.detailsTab', view: 'current' },
      ...(details && !tellsTheYear(details) ? [] : [{ header: 'mobile.pay.ytd', view: 'yearToDate' as const }]),
      { header: 'mobile.pay.timeOff', view: 'paidTimeOff' },
    ];
  });
  /**
   * One constant array for the life of the page; the template passes it on only when there is a
   * statement. The arrow function keeps `this` and reads the statement when pressed.
   */
  protected readonly actions: AppBarAction[] = [
    {
      icon: 'document-text-sharp',
      description: { translationKey: 'mobile.pay.viewPdf.a11y' },
      isPrimary: true,
      handler: () => this.viewPdf(),
    },
  ];

  protected reload(): void {
    this.store.dispatch(RefreshPayStatementDetails(this.statementId));
  }

  /**
   * The title and date also name the file when the PDF is shared. `?? {}` lets the values be
   * undefined if there is no statement.
   */
  viewPdf(): Promise<void> {
    const { payDate, netPay } = this.payStatement() ?? {};
    // The selector and the request have to use the same id, or the modal would watch an entry that
    // `load` doesn't fill. `netPay` is part of it.
    const pdfId = { ...this.statementId, netPay };
    return this.pdfs.show({
      title: this.translation.instant('pellora.PayStatement'),
      date: payDate,
      pdf$: this.store.select(getPayStatementPdf(pdfId)),
      load: () => this.store.dispatch(LoadPayStatementPdf(pdfId)),
    });
  }
}
