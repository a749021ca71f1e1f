/*
 * Bundles the components, pipes and pages of the time area into NgModules, so that a consumer can
 * import one module instead of many parts. Each bundle is an array used for both `imports` and
 * `exports`, which keeps the two equal: what a module takes in, its consumers can use in their
 * templates. Modules also contain each other, and a consumer then receives the inner module's
 * exports and providers as well. The arrays are evaluated from top to bottom, so a module class
 * has to be declared above the array that lists it.
 */
import { NgModule } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { PlaSharedModule } from '@tovira/ui';
import { SelectionMultiModal } from '@tovira/ui/option-selector/multi-select.page';
import { SelectionSingleModal } from '@tovira/ui/option-selector/single-select.page';
import { PtaCommonModule, PtaSharedModule } from './pta/pta.modules';
import { ptaSharedEffects } from './pta/provide-pta';
import { provideTimeStore } from './store/provide-time-store';
import { PtmTimeClockPunchPanelComponent } from './time-clock/ptm/ptm-time-clock-punch-panel.component';
import {
  PtmTimeClockRecentActivityComponent,
  PtmTimeClockRecentActivityListItemComponent,
} from './time-clock/ptm/ptm-time-clock-recent-activity';
import { PtmTimeClockTransferFormComponent } from './time-clock/ptm/ptm-time-clock-transfer-form.component';
import { TimeClockPunchDetailPage, TimeClockRecentActivityPage } from './time-clock/ptm/ptm-time-clock.pages';
import { PtmTimeClockPipesModule } from './time-clock/ptm/ptm-time-clock.pipes';
import { CorePtoEffects } from './time-off/core/core-pto.effects';
import { CoreTimeOffBalancesListComponent } from './time-off/core/core-time-off-balances-list.component';
import { CoreTimeOffPlanSummaryComponent } from './time-off/core/core-time-off-plan-summary.component';
import { CoreTimeOffRequestFormComponent } from './time-off/core/core-time-off-request-form.component';
import { CoreTimeOffSummaryModule } from './time-off/core/core-time-off-summaries';
import { RequestsDetailPage } from './time-off/pages/requests-detail.page';
import { RequestsListPage } from './time-off/pages/requests-list.page';
import { PtaTimeOffBalancesListSummaryComponent } from './time-off/pta/pta-time-off-balances';
import { PtaTimeOffBalancesModalComponent } from './time-off/pta/pta-time-off-balances-modal.component';
import { PtaTimeOffDisplayHeaderComponent } from './time-off/pta/pta-time-off-display-header.component';
import {
  PtaTimeOffRequestsListSummaryComponent,
  PtaTimeOffTeamRequestsListComponent,
  PtaTimeOffTeamRequestsListItemComponent,
} from './time-off/pta/pta-time-off-lists';
import { PtaTimeOffRequestDayItemComponent } from './time-off/pta/pta-time-off-request-day-item.component';
import { PtaTimeOffRequestFormComponent } from './time-off/pta/pta-time-off-request-form.component';
import { PtaTimeOffEffects } from './time-off/pta/pta-time-off.effects';
import { PtmTeamTimeOffDetailComponent } from './time-off/ptm-team/ptm-team-time-off-detail.component';
import { PtmTeamTimeOffListComponent } from './time-off/ptm-team/ptm-team-time-off-list.component';
import { PtmTeamTimeOffOverviewComponent } from './time-off/ptm-team/ptm-team-time-off-overview.component';
import {
  PtmTeamTimeOffHeaderComponent,
  PtmTeamTimeOffListItemComponent,
} from './time-off/ptm-team/ptm-team-time-off-parts';
import { PtmTeamRequestsEffects, PtmTeamTimeOffEffects } from './time-off/ptm-team/ptm-team-time-off.effects';
import { PtmTimeOffAmountsFormComponent } from './time-off/ptm/ptm-time-off-amounts-form.component';
import { PtmTimeOffBalancesListComponent, PtmTimeOffRequestsListComponent } from './time-off/ptm/ptm-time-off-lists';
import { PtmTimeOffPlanSummaryComponent } from './time-off/ptm/ptm-time-off-plan-summary.component';
import { PtmTimeOffRequestComponent } from './time-off/ptm/ptm-time-off-request.component';
import { PtmTimeOffSummaryCardComponent } from './time-off/ptm/ptm-time-off-summaries';
import { PtmTimeOffEffects } from './time-off/ptm/ptm-time-off.effects';
import { PtmTimeOffHeaderComponent, PtmTimeOffRequestDetailComponent } from './time-off/ptm/ptm-time-off.page';
import { VaqToaPipesModule } from './time-off/vaq/vaq-amounts';
import { VaqTeamTimeOffApprovalsComponent } from './time-off/vaq/vaq-approvals';
import { VaqBalanceTransactionDetailComponent } from './time-off/vaq/vaq-balance-transaction-detail.component';
import { VaqBalanceTransactionEffects } from './time-off/vaq/vaq-balance-transaction.effects';
import { VaqBalanceTransactionLineComponent } from './time-off/vaq/vaq-balance-transaction-line.component';
import { VaqBalanceTransactionsListComponent } from './time-off/vaq/vaq-balance-transactions';
import { VaqPolicyBalanceHeaderComponent, VaqPolicyBalanceTypesComponent } from './time-off/vaq/vaq-balances';
import { VaqManualTransactionFormComponent } from './time-off/vaq/vaq-manual-transaction-form.component';
import { VaqEmployeeTeamTimeOffRequestsListItemComponent } from './time-off/vaq/vaq-team-time-off';
import { VaqTimeOffRequestFormComponent } from './time-off/vaq/vaq-time-off-request-form.component';
import { VaqDisplayPreferenceEffects, VaqTeamsEffects } from './time-off/vaq/vaq-toa.effects';

// NgModules that group the area's components. The area's own pages import single components, so that each loads only
// what it shows.

const selection = [PlaSharedModule, SelectionMultiModal, SelectionSingleModal];
/**
 * Holds only shared parts: the common UI module and the two selection modals. It adds no
 * providers.
 */
@NgModule({ imports: selection, exports: selection })
export class TimeClockModule {}

/**
 * Because TimeClockModule is exported again here, consumers also get the shared UI module and the
 * selection modals without importing them. The compiler has to resolve such lists at build time,
 * so keep them plain constant arrays.
 */
const ptmClock = [
  PtmTimeClockPipesModule,
  PtmTimeClockPunchPanelComponent,
  PtmTimeClockRecentActivityComponent,
  PtmTimeClockRecentActivityListItemComponent,
  PtmTimeClockTransferFormComponent,
  TimeClockModule,
  TimeClockPunchDetailPage,
  TimeClockRecentActivityPage,
];
@NgModule({ imports: ptmClock, exports: ptmClock })
export class PtmTimeClockPageModule {}

/**
 * PtaCommonModule and PtaSharedModule are passed on to consumers together with the components.
 * This bundle registers no effects itself: PtaTimeOffEffects comes from RequestsListPageModule
 * below or from `provideArea`.
 */
const pta = [
  PtaCommonModule,
  PtaSharedModule,
  PtaTimeOffBalancesListSummaryComponent,
  PtaTimeOffBalancesModalComponent,
  PtaTimeOffDisplayHeaderComponent,
  PtaTimeOffRequestDayItemComponent,
  PtaTimeOffRequestFormComponent,
  PtaTimeOffRequestsListSummaryComponent,
  PtaTimeOffTeamRequestsListComponent,
  PtaTimeOffTeamRequestsListItemComponent,
];
@NgModule({ imports: pta, exports: pta })
export class PtaTimeOffModule {}

const ptmRequest = [PtmTimeOffAmountsFormComponent, PtmTimeOffHeaderComponent, PtmTimeOffRequestComponent];
/**
 * The providers take effect in the environment injector that imports this module, directly or
 * through another module. All four modules here that register effects call `provideTimeStore()`
 * beside them, so keep the pair together when you move one.
 */
@NgModule({
  imports: ptmRequest,
  exports: ptmRequest,
  providers: [provideTimeStore(), provideEffects(PtmTimeOffEffects)],
})
export class PtmTimeOffRequestModule {}

/**
 * PtmTimeOffRequestModule brings its providers along, so importing PtmTimeOffModule also registers
 * PtmTimeOffEffects, although the decorator below names no providers.
 */
const ptm = [
  PtmTimeOffBalancesListComponent,
  PtmTimeOffPlanSummaryComponent,
  PtmTimeOffRequestDetailComponent,
  PtmTimeOffRequestModule,
  PtmTimeOffRequestsListComponent,
  PtmTimeOffSummaryCardComponent,
];
@NgModule({ imports: ptm, exports: ptm })
export class PtmTimeOffModule {}

const ptmTeam = [
  PtmTeamTimeOffDetailComponent,
  PtmTeamTimeOffHeaderComponent,
  PtmTeamTimeOffListComponent,
  PtmTeamTimeOffListItemComponent,
  PtmTeamTimeOffOverviewComponent,
];
/**
 * The two team effects classes are registered only here within this file. PtmTimeOffModule doesn't
 * include them, so a consumer that needs both the personal and the team components imports both
 * modules.
 */
@NgModule({
  imports: ptmTeam,
  exports: ptmTeam,
  providers: [provideTimeStore(), provideEffects(PtmTeamRequestsEffects, PtmTeamTimeOffEffects)],
})
export class PtmTeamTimeOffModule {}

/**
 * Contains the form, the balances, the plan summary and the summaries, but not CorePtoEffects. A
 * consumer of this bundle alone has to get those effects elsewhere, for example from
 * `provideArea`.
 */
const core = [
  CoreTimeOffBalancesListComponent,
  CoreTimeOffPlanSummaryComponent,
  CoreTimeOffRequestFormComponent,
  CoreTimeOffSummaryModule,
];
@NgModule({ imports: core, exports: core })
export class CoreTimeOffRequestFormModule {}

/**
 * The pipes module is listed here and in the shared bundle below. Angular allows the same module
 * to be imported along several ways, so consumers may combine the two bundles.
 */
const vaqRequest = [VaqTimeOffRequestFormComponent, VaqToaPipesModule];
@NgModule({ imports: vaqRequest, exports: vaqRequest })
export class VaqTimeOffRequestFormModule {}

/**
 * The parts that are also useful without the larger bundle below, which contains this one. Add a
 * part to one of the two only: listing it here already makes it reach the consumers of both.
 */
const vaqShared = [
  VaqBalanceTransactionLineComponent,
  VaqEmployeeTeamTimeOffRequestsListItemComponent,
  VaqPolicyBalanceTypesComponent,
  VaqToaPipesModule,
];
@NgModule({ imports: vaqShared, exports: vaqShared })
export class VaqToaSharedModule {}

/**
 * Through VaqToaSharedModule, consumers also get the transaction line, the team list item, the
 * balance types and the pipes. No effects are registered here, so RequestsDetailPageModule adds
 * those it needs itself.
 */
const vaq = [
  VaqBalanceTransactionDetailComponent,
  VaqBalanceTransactionsListComponent,
  VaqManualTransactionFormComponent,
  VaqPolicyBalanceHeaderComponent,
  VaqTeamTimeOffApprovalsComponent,
  VaqToaSharedModule,
];
@NgModule({ imports: vaq, exports: vaq })
export class VaqToaComponentsModule {}

const requestsList = [CoreTimeOffRequestFormModule, PtmTimeOffModule, RequestsListPage, VaqToaComponentsModule];
/**
 * PtmTimeOffEffects isn't in this list because it arrives with PtmTimeOffModule, by way of
 * PtmTimeOffRequestModule. Taking that module out of `requestsList` would therefore remove the
 * effects too. The other two bundles in the array register none in this file, which is why the pta
 * and core effects are named here. `ptaSharedEffects` is spread because `provideEffects` gets the
 * classes as separate arguments.
 */
@NgModule({
  imports: requestsList,
  exports: requestsList,
  providers: [provideTimeStore(), provideEffects(...ptaSharedEffects, PtaTimeOffEffects, CorePtoEffects)],
})
export class RequestsListPageModule {}

const requestsDetail = [RequestsDetailPage, VaqToaComponentsModule];
/**
 * Unlike the list module above, this one doesn't import PtmTimeOffModule, so it has to name
 * PtmTimeOffEffects itself. The three Vaq classes are needed for the same reason:
 * VaqToaComponentsModule has components but registers no effects.
 */
@NgModule({
  imports: requestsDetail,
  exports: requestsDetail,
  providers: [
    provideTimeStore(),
    provideEffects(PtmTimeOffEffects, VaqDisplayPreferenceEffects, VaqBalanceTransactionEffects, VaqTeamsEffects),
  ],
})
export class RequestsDetailPageModule {}
