/*
 * Shows a sample pay overview from fixed data: a carousel of pay statements, then lists of direct
 * deposits and tax forms. Pulling the page down plays a refresh that only waits, and pressing an
 * insight opens a dialog. The three arrays are drawn by loops that each track one field of their
 * entries, so that field must be unique within its array.
 */
import { Component, inject } from '@angular/core';
import { ZuvCard, ZuvCardFooter, ZuvCardHeader, ZuvCarousel, ZuvSlide } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST } from '../../samples';

/**
 * In milliseconds. No data is fetched, so this alone decides how long the refresher stays visible.
 */
const REFRESH_TIME = 1000;

@Component({
  selector: 'pla-pay-hub-recipe-page',
  imports: [PlaSharedModule, ZuvCard, ZuvCardFooter, ZuvCardHeader, ZuvCarousel, ZuvSlide],
  host: SAMPLE_HOST,
  template: `
    <ion-header><pla-app-bar defaultHref="/playground/recipes" pageTitle="Hub Page Example" /></ion-header>
    <ion-content>
      <pla-hub (doRefresh)="refresh($event)">
        <pla-section>
          <pla-section-heading label="Pay statements" />
          <zuv-carousel pager>
            @for (statement of payStatements; track statement.date) {
              <zuv-slide>
                <zuv-card nonActionable>
                  <zuv-card-header [cardTitle]="statement.amount" [subtitle]="statement.date" />
                  @if (statement.insight; as insight) {
                    <zuv-card-footer>
                      <zuv-button slot="left" emphasis="low" (zuvMenuTrigger)="explain(insight)">{{
                        insight
                      }}</zuv-button>
                      <zuv-button
                        slot="right"
                        iconOnly
                        emphasis="low"
                        parentIcon="info"
                        aria-label="About insights"
                        (zuvMenuTrigger)="explain(insight)" />
                    </zuv-card-footer>
                  }
                </zuv-card>
              </zuv-slide>
            }
          </zuv-carousel>
        </pla-section>
        <pla-section>
          <pla-section-heading label="Direct deposits" />
          <div class="pla-surface pla-divided" role="list">
            @for (deposit of directDeposits; track deposit.account) {
              <zuv-list-item tabindex="-1">
                <p class="zuv-line-primary">{{ deposit.name }}</p>
                <p class="zuv-line-tertiary">{{ deposit.account }}</p>
                <p class="zuv-line-tertiary">{{ deposit.amount }}</p>
              </zuv-list-item>
            }
          </div>
        </pla-section>
        <pla-section>
          <pla-section-heading label="Tax forms" />
          <div class="pla-surface pla-divided" role="list">
            @for (form of taxForms; track form.name) {
              <zuv-list-item tabindex="-1">
                <p class="zuv-line-primary">{{ form.name }}</p>
                <p class="zuv-line-tertiary">{{ form.description }}</p>
              </zuv-list-item>
            }
          </div>
        </pla-section>
      </pla-hub>
    </ion-content>
  `,
  styles: 'zuv-card { flex: 1; margin: var(--zuv_ref_spacing_08) var(--pla-gap) var(--zuv_ref_spacing_40); }',
})
export class PayHubRecipePage {
  private readonly dialog = inject(DialogService);

  /**
   * The date is the track key, so no two statements may share one, while amounts may repeat.
   * `insight` is optional: the statement of June 5 has none and gets a card without a footer. The
   * others show the text twice over, as the label of one button and as the argument of both.
   */
  readonly payStatements = [
    { date: 'June 12', amount: '$2493.12', insight: '1 Pay Insight' },
    { date: 'June 5', amount: '$2493.12' },
    { date: 'May 17', amount: '$2493.12', insight: '3 Pay Insights' },
    { date: 'May 4', amount: '$2493.12', insight: '1 Pay Insight' },
    { date: 'April 12', amount: '$2493.12' },
    { date: 'April 1', amount: '$2493.12' },
    { date: 'March 12', amount: '$2493.12', insight: '2 Pay Insights' },
  ];
  /**
   * Tracked by account, as names may repeat: "Long Term Savings" occurs twice. The amounts are
   * finished texts, from which nothing is calculated.
   */
  readonly directDeposits = [
    { name: 'Investment Savings', account: 'Fidelity Investments ***4978', amount: '10% (about $300)' },
    { name: 'Long Term Savings', account: 'Chase ***5407', amount: '$500' },
    { name: 'Long Term Savings', account: 'Bank of America ***3822', amount: 'Remaining Balance (about $1920)' },
  ];
  /**
   * Tracked by name. The dots that shorten a description are part of the text and don't come from
   * the styles.
   */
  readonly taxForms = [
    { name: 'W2 (Federal)', description: '2016 Form W-2 Wage & Tax Statement' },
    { name: 'W4 (Federal)', description: "2016 Employee's Withholding Allowance Cert..." },
    { name: 'NJ-W4 (State)', description: "2017 Employee's Withholding Allowance Cert..." },
  ];

  /**
   * Ionic keeps the refresher open until `complete()` is called on it, so each path through this
   * method has to end there. The element is taken from the event, which spares a query for it in
   * the template.
   */
  protected refresh({ target }: RefresherCustomEvent): void {
    setTimeout(() => void target.complete(), REFRESH_TIME);
  }

  /**
   * The explanation is the same for every insight; only the second argument changes. Pressing "3
   * Pay Insights", or the info button beside it, passes exactly that label on to the dialog.
   */
  protected explain(insight: string): void {
    this.dialog.show('An insight says what has changed since the statement before.', insight);
  }
}
