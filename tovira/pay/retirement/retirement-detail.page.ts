import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { PendingInboxItemsFacade } from '@tovira/core/inbox/pending-inbox-items.facade';
import { MYSELF } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule } from '@tovira/ui';
import type { RetirementPlan } from './retirement-api';
import { RetirementModalService } from './retirement-modal.service';
import { hasEmployerContributions, isEditable } from './retirement-rules';
import { RetirementSharedModule } from './retirement-shared.module';
import { findPlan, getRetirementLoad, LoadRetirementPlans } from './retirement.slice';

@Component({
  selector: 'pla-retirement-detail-page',
  imports: [PlaSharedModule, RetirementSharedModule],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/retirement-plans" [pageTitle]="'pellora.PlanDetails' | translate"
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
            @if (canUpdate() && isEditable(plan)) {
              <zuv-button expand [disabled]="isEditOpen()" (zuvMenuTrigger)="editRetirementPlanDetail(plan)">{{
                'pellora.Edit' | translate
              }}</zuv-button>
            }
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
  private readonly modals = inject(ModalController);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  protected readonly dialogs = inject(RetirementModalService);

  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly deductionCode = this.params.get('deductionCode') ?? '';
  private readonly companyId = this.params.get('companyId') ?? '';

  protected readonly hasEmployerContributions = hasEmployerContributions;
  protected readonly isEditable = isEditable;
  protected readonly load = this.store.selectSignal(getRetirementLoad);
  protected readonly retirementPlanDetail = computed(() =>
    findPlan(this.load().value, { deductionCode: this.deductionCode, companyId: this.companyId }),
  );
  protected readonly companyName = computed(
    () => this.load().value.companies.find(({ id }) => id === this.companyId)?.name,
  );
  protected readonly canUpdate = toSignal(inject(FeatureFlagsService).isOn('CORE_MYSELF_PAY_RETIREMENT_UPDATE'));
  protected readonly pendingChanges = toSignal(
    inject(PendingInboxItemsFacade).getPendingInboxItemsCountById(MYSELF, WorkflowJobCode.Retirement),
  );
  protected readonly isEditOpen = signal(false);

  async editRetirementPlanDetail(plan: RetirementPlan): Promise<void> {
    if (this.isEditOpen()) return;
    this.isEditOpen.set(true);
    try {
      const modal = await this.modals.create({
        component: (await import('./edit-plan.component')).RetirementEditPlanComponent,
        componentProps: { plan, companyName: this.companyName() },
        htmlAttributes: { 'aria-label': this.translation.instant('pellora.EditPlan') },
        backdropDismiss: false,
      });
      await modal.present();
      await modal.onWillDismiss();
    } finally {
      this.isEditOpen.set(false);
    }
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
