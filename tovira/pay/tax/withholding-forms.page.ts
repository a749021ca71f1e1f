/*
 * Shows the employee's withholding forms, split into tabs by tax level once there are state or
 * provincial ones, and as a single federal list otherwise. Entering the page dispatches the load,
 * and the banner, the error placeholder and the lists all follow from the store. The form families
 * decide which tabs exist, while the open tab is kept in the `taxType` query parameter rather than
 * in a field.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService, injectQuery } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { InboxStatus } from '@tovira/communication';
import { PlaSharedModule } from '@tovira/ui';
import { injectFormFamilies } from './tax-country';
import { TaxType } from './tax-forms-api';
import { LoadWithholdingForms } from './tax-forms.actions';
import * as Select from './tax-forms.slice';
import { WithholdingFormsList } from './withholding-forms-list.component';

export interface WithholdingFormTypeOption {
  /**
   * Identifies the tab, and is also the level that its list shows.
   */
  taxType: TaxType;
  /**
   * A translation key, which the template translates.
   */
  label: string;
}

const FEDERAL = { taxType: TaxType.Federal, label: 'mobile.forms.federalForms' };
const STATE = { taxType: TaxType.State, label: 'mobile.forms.stateForms' };
const PROVINCE = { taxType: TaxType.Province, label: 'mobile.forms.provincialForms' };

/** The W-4 or TD1 forms, depending on the countries of the employee's companies. The routes of both forms lead here. */
@Component({
  selector: 'pla-withholding-forms-page',
  imports: [PlaSharedModule, WithholdingFormsList, ZuvBanner],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/taxes" [pageTitle]="title() | translate" />
    </ion-header>
    <ion-content>
      @if (pending(); as count) {
        <zuv-banner type="information" noMaxWidth>
          <span>{{ 'mobile.forms.pendingForms' | translate: { count } }}</span>
          <zuv-button slot="right" emphasis="low" noMinWidth (zuvMenuTrigger)="navigateToInboxPage()">{{
            'pellora.View' | translate
          }}</zuv-button>
        </zuv-banner>
      }
      @if (forms().error && !forms().loaded) {
        <pla-list-placeholder failed showRetry (retry)="handleRetry()">
          <p>{{ 'mobile.common.communicationHiccup' | translate }}</p>
        </pla-list-placeholder>
      } @else if (families()) {
        @if (hasStateOrProvincialForms()) {
          <pla-tabs
            idPrefix="tax-type"
            [selectedIndex]="activeIndex()"
            (selectedIndexChange)="changeActiveSegment($event)">
            @for (option of availableWithholdingFormTypes(); track option.taxType) {
              <pla-tab [key]="option.taxType" [label]="option.label | translate">
                <pla-withholding-forms-list [taxType]="option.taxType" />
              </pla-tab>
            }
          </pla-tabs>
        } @else {
          <pla-withholding-forms-list [taxType]="federal" />
        }
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class WithholdingFormsPage {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly activeTaxType = injectQuery('taxType');
  private readonly hasCurrent = this.store.selectSignal(Select.getHasStateOrProvincialCurrentForms);
  private readonly hasHistory = this.store.selectSignal(Select.getHasStateOrProvincialHistory);

  /**
   * The template can't reach the imported enum, only members of the class.
   */
  protected readonly federal = TaxType.Federal;
  /**
   * Undefined until the families are known, during which the page shows a spinner.
   */
  protected readonly families = toSignal(injectFormFamilies());
  /**
   * Two families, such as `w4` and `td1`, get a neutral title, since neither form's name fits
   * both. A single family gets its own, and the W-4 title also stands in while the families are
   * unknown.
   */
  protected readonly title = computed(() => {
    const [own, other] = this.families() ?? [];
    if (other) return 'mobile.pay.taxes.withholdingForms';
    return own === 'td1' ? 'mobile.tax.titleTD1' : 'mobile.tax.titleW4';
  });
  protected readonly pending = this.store.selectSignal(Select.getPendingWithholdingFormsCount);
  /**
   * The template lets an error replace the lists only while `loaded` is false; with forms loaded,
   * they stay on screen.
   */
  protected readonly forms = keepCurrent(this.store.selectSignal(Select.getCurrentWithholdingForms), () =>
    this.handleRetry(),
  );
  /**
   * Earlier forms are enough: without them here, an employee with no state form in force couldn't
   * reach the old ones.
   */
  protected readonly hasStateOrProvincialForms = computed(() => this.hasCurrent() || this.hasHistory());
  /**
   * Federal comes first, then one tab per family: `w4` and `td1` give federal, state and
   * provincial. The tabs are tracked by tax type, so a family must not occur twice.
   */
  protected readonly availableWithholdingFormTypes = computed((): WithholdingFormTypeOption[] => [
    FEDERAL,
    ...(this.families() ?? []).map(family => (family === 'td1' ? PROVINCE : STATE)),
  ]);
  /**
   * A missing or unknown query value is not found, and the resulting -1 is raised to 0, the
   * federal tab.
   */
  protected readonly activeIndex = computed(() =>
    Math.max(
      0,
      this.availableWithholdingFormTypes().findIndex(({ taxType }) => taxType === this.activeTaxType()),
    ),
  );

  /**
   * Ionic calls this on every entry, also on return to a page it has kept alive, where `ngOnInit`
   * would not run again.
   */
  ionViewWillEnter(): void {
    this.handleRetry();
  }

  /**
   * The index counts in the same array that the tabs are drawn from. Setting the query value then
   * moves `activeIndex`.
   */
  changeActiveSegment(index: number): void {
    this.activeTaxType.set(this.availableWithholdingFormTypes()[index].taxType);
  }

  navigateToInboxPage(): void {
    this.navigation.forward('InboxPage', { queryParams: { status: InboxStatus.Waiting } });
  }

  handleRetry(): void {
    this.store.dispatch(LoadWithholdingForms());
  }
}
