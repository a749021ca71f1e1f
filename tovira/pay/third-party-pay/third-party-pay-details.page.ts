/*
 * Shows one payment, identified by the company and payment ids in the route. The request is
 * followed through the store, and the page shows the statement, an error with a retry, or a
 * spinner, in that order of preference. The loaded statement feeds the header and both tabs, so
 * the summary tab needs no request of its own. The PDF is a separate request, made through the app
 * bar's action, which appears once the statement is there.
 */
import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PaidOnPipe } from '../shared/paid-on.pipe';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayPdfService } from '../shared/pay-pdf.service';
import { followRequest } from './follow-request';
import { ThirdPartyPayFeatureFlagsService } from './third-party-pay-feature-flags.service';
import { showingYearOnly } from './third-party-pay-records';
import { ThirdPartyPayModule } from './third-party-pay.module';
import { getThirdPartyPay, LoadThirdPartyPay } from './third-party-pay.slice';

@Component({
  selector: 'pla-third-party-pay-details-page',
  imports: [PaidOnPipe, PayMoneyPipe, PlaSharedModule, ThirdPartyPayModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="historyRoute"
        [pageTitle]="'mobile.pay.thirdPartyPay.thirdPartyPayDetails' | translate"
        [actions]="payStatement.value() ? actions : []" />
    </ion-header>
    <ion-content>
      @if (payStatement.value(); as statement) {
        <pla-display-header>
          @if (showingYearOnly(statement)) {
            <h2>{{ statement.payDate | plaDate: 'longDate' }}</h2>
          } @else {
            <pla-figure [label]="'pellora.MobilePayNet' | translate" [caption]="statement.payDate | paidOn">{{
              statement.netPay | payMoney: statement | async
            }}</pla-figure>
          }
          <p>{{ statement.companyName }}</p>
        </pla-display-header>
        <pla-tabs [(selectedIndex)]="selectedViewIndex">
          <pla-tab daKey="mobile.pay.detailsTab" [label]="'mobile.pay.detailsTab' | translate"
            ><pla-third-party-pay-details-content [statementDetail]="statement"
          /></pla-tab>
          @if (canViewYtd$ | async) {
            <pla-tab daKey="pellora.Summary" [label]="'pellora.Summary' | translate"
              ><pla-third-party-pay-summary [payStatement]="statement"
            /></pla-tab>
          }
        </pla-tabs>
      } @else if (payStatement.error(); as error) {
        <pla-infinite-list
          lblErrorToken="mobile.error.landingErrorMessage"
          [loading]="false"
          [error]="error"
          (reload)="payStatement.reload()" />
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class ThirdPartyPayDetailsPage {
  private readonly store = inject(Store);
  private readonly pdfs = inject(PayPdfService);
  private readonly translation = inject(TranslationService);

  /**
   * Read once from the snapshot, so the ids stay the same for as long as this page instance lives.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly coId = this.params.get('coId') ?? '';
  private readonly payId = this.params.get('payId') ?? '';

  /**
   * The template can reach only members of the class, hence this field for the imported function.
   */
  protected readonly showingYearOnly = showingYearOnly;
  /**
   * The ids are plain strings, so this request never changes; only a reload asks for the statement
   * again.
   */
  protected readonly payStatement = followRequest(() => ({ kind: 'one', coId: this.coId, payId: this.payId }) as const);
  /**
   * Where the back button leads if there is no page to return to. Encoding keeps the id within one
   * path segment: an id "A/1" becomes "A%2F1".
   */
  protected readonly historyRoute = `/pay/third-party-pay/${encodeURIComponent(this.coId)}/statements`;
  /**
   * The async pipe gives null until the flag arrives, so the summary tab is absent at first and
   * for users without the flag.
   */
  protected readonly canViewYtd$ = inject(ThirdPartyPayFeatureFlagsService).getCanViewYtd();
  protected readonly selectedViewIndex = signal(0);
  protected readonly actions: AppBarAction[] = [
    {
      icon: 'document-text-sharp',
      description: { translationKey: 'mobile.pay.viewPdf.a11y' },
      isPrimary: true,
      handler: () => this.viewPdf(),
    },
  ];

  /**
   * Hands the PDF service a stream to watch and a function that starts the load. Both use the same
   * request, so the answer to the load arrives in the entry that the stream reads. The kind is
   * part of the store's key, which keeps the PDF apart from the statement with the same ids.
   */
  viewPdf(): Promise<void> {
    const request = { kind: 'pdf', coId: this.coId, payId: this.payId } as const;
    return this.pdfs.show({
      title: this.translation.instant('mobile.pay.thirdPartyPayStatement'),
      date: this.payStatement.value()?.payDate,
      pdf$: this.store.select(getThirdPartyPay(request)),
      // Only dispatches; the effect fetches the file, and the result comes back through pdf$.
      load: () => this.store.dispatch(LoadThirdPartyPay({ request })),
    });
  }
}
