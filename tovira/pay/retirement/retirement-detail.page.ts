/*
 * Shows one retirement plan out of the answer held in the store, picked by the deduction code and
 * company in the route and the `from` query parameter. The plan, the company's name and the Edit
 * action are all computed from `load`, so a new answer renews them together. Until a plan is
 * found, the same place shows loading, an error or the empty text. Editing and the pending
 * requests are handed on to a form and to another page; the page itself only dispatches loads.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService, injectQuery } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { PendingInboxItemsFacade } from '@tovira/core/inbox/pending-inbox-items.facade';
import { MYSELF } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { FormOpener, PlaSharedModule, editAction } from '@tovira/ui';
import type { RetirementPlan } from './retirement-api';
import { RetirementModalService } from './retirement-modal.service';
import { hasEmployerContributions, isEditable } from './retirement-rules';
import { RetirementSharedModule } from './retirement-shared.module';
import { findPlan, findPresentPlan, getRetirementLoad, LoadRetirementPlans } from './retirement.slice';

@Component({
  selector: 'pla-retirement-detail-page',
  imports: [PlaSharedModule, RetirementSharedModule],
  template: `
    <ion-header
      ><pla-app-bar
        defaultHref="/retirement-plans"
        [pageTitle]="'pellora.PlanDetails' | translate"
        [actions]="actions()"
    /></ion-header>
    <ion-content>
      @if (retirementPlanDetail(); as plan) {
        <pla-display-header>
          <h2>{{ plan.employeeDescription }}</h2>
          <p>{{ 'mobile.retirement.thisYearAt' | translate: { company: companyName() } }}</p>
          <pla-retirement-contributions [summary]="plan" [showErContributionAmt]="hasEmployerContributions(plan)" />
        </pla-display-header>
        <pla-section>
          @if (pendingChanges(); as count) {
            <div class="pla-surface">
              <pla-pending-items-list-item [pendingItems]="count" (pendingItemsClicked)="viewPendingChanges()" />
            </div>
          }
          <pla-retirement-plan-info [plan]="plan" />
          <div class="pla-buttons">
            @if (hasEmployerContributions(plan) && plan.erFormula) {
              <zuv-button emphasis="low" (zuvMenuTrigger)="dialogs.displayErContributionInfoModal(plan.erFormula)">{{
                'mobile.retirement.aboutEmployerContributions' | translate
              }}</zuv-button>
            }
          </div>
        </pla-section>
      } @else {
        <pla-infinite-list
          lblEmptyToken="mobile.retirement.noSuchPlan"
          emptyIcon="gift-outline"
          [loading]="!load().loaded && !load().error"
          [error]="load().error"
          (reload)="reload()" />
      }
    </ion-content>
  `,
})
export class RetirementDetailPage {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly navigation = inject(NavigationDataService);
  protected readonly dialogs = inject(RetirementModalService);

  /**
   * Read once, when the page is created, so the id stays the same for the life of this instance,
   * whereas `from` is read again as a signal.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly id = {
    deductionCode: this.params.get('deductionCode') ?? '',
    companyId: this.params.get('companyId') ?? '',
  };
  private readonly from = injectQuery('from');

  /**
   * Templates reach only members of the class, so the imported rule needs this field.
   */
  protected readonly hasEmployerContributions = hasEmployerContributions;
  protected readonly load = keepCurrent(this.store.selectSignal(getRetirementLoad), () => this.reload());
  /**
   * Undefined if no plan has this code and company. If only `from` matches nothing, the first plan
   * with the id is shown.
   */
  protected readonly retirementPlanDetail = computed(() => findPlan(this.load().value, this.id, this.from()));
  protected readonly companyName = computed(
    () => this.load().value.companies.find(({ id }) => id === this.id.companyId)?.name,
  );
  /**
   * Undefined until the flag's first value arrives, which hides Edit just as false does.
   */
  protected readonly canUpdate = toSignal(inject(FeatureFlagsService).isOn('CORE_MYSELF_PAY_RETIREMENT_UPDATE'));
  /**
   * A change request names no year, so Edit is offered only if the plan on show is the one that
   * the request would reach. Comparing with `===` works because both finders return objects out of
   * the same answer, not copies. With one code for a plan begun last year and one that begins next
   * year, the later plan gets no Edit.
   */
  protected readonly actions = computed(() => {
    const plan = this.retirementPlanDetail();
    const isReached = plan === findPresentPlan(this.load().value, this.id);
    return plan && this.canUpdate() && isReached && isEditable(plan)
      ? [editAction(() => this.editRetirementPlanDetail(plan))]
      : [];
  });
  protected readonly pendingChanges = toSignal(
    inject(PendingInboxItemsFacade).getPendingInboxItemsCountById(MYSELF, WorkflowJobCode.Retirement),
  );

  editRetirementPlanDetail(plan: RetirementPlan): void {
    // The import runs when the form is opened, not when the page loads.
    const load = () => import('./edit-plan.component').then(file => file.RetirementEditPlanComponent);
    // The values come from a function, so a plan renewed by a reload is used if there is one; the
    // plan from the click stands in if it has gone from the answer.
    void this.forms.open(load, () => ({
      plan: this.retirementPlanDetail() ?? plan,
      companyName: this.companyName(),
    }));
  }

  protected viewPendingChanges(): void {
    this.navigation.forward('PendingWorkflowRequestsPage', {
      queryParams: { employeeId: MYSELF, jobCode: WorkflowJobCode.Retirement },
    });
  }

  protected reload(): void {
    this.store.dispatch(LoadRetirementPlans());
  }
}
