/*
 * Shows the termination of one person and opens the form that edits it. The signals build on each
 * other: the right to view and the profile decide whether there is an id to load, that id selects
 * the record in the store, and the record feeds the template. Loading and error states combine the
 * profile with the record. The record is requested by dispatching an action, and its answer comes
 * back through the store.
 */
import { Component, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { EmployeeRightsService } from '../employee-rights.service';
import { follow } from '../follow';
import { hubHrefOf, injectPersonId } from '../page-route';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import { injectProfile, leaveWhenForbidden, whenEntered } from '../records/record-page';
import { utcDayOf } from './termination-api';
import { terminationRecords } from '../people.slice';

@Component({
  selector: 'pla-termination-info-page',
  imports: [PendingRecordChangesComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar [defaultHref]="hubHref()" [employeeId]="id()" [pageTitle]="'pellora.Termination' | translate"
    /></ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.people.termination.none"
        [wrapInCard]="false"
        [items]="termination()"
        [loading]="isLoading()"
        [error]="error()"
        (refreshData)="load()">
        @if (termination(); as shown) {
          <pla-pending-record-changes [employeeId]="id()" [jobCode]="jobCode" />
          <pla-section-heading
            [label]="'pellora.TerminationInformation' | translate"
            [actions]="canEditTerminatedEmployee() ? editActions : []" />
          <div class="pla-surface pla-divided">
            <pla-detail [label]="'pellora.TerminationDate' | translate">{{
              day(shown.terminationDate) | plaDate: 'longDate'
            }}</pla-detail>
            <pla-detail [label]="'pellora.LastDayWorked' | translate">{{
              day(shown.lastDayWorked) | plaDate: 'longDate'
            }}</pla-detail>
            <pla-detail [label]="'pellora.PaidThrough' | translate">{{
              day(shown.paidThroughDate) | plaDate: 'longDate'
            }}</pla-detail>
            <pla-detail [label]="'pellora.Reason' | translate">{{ shown.reasonDescription }}</pla-detail>
            <pla-detail [label]="'pellora.TerminationType' | translate">{{ shown.typeDescription }}</pla-detail>
            <pla-detail [label]="'pellora.EligibleForSeverence' | translate">{{
              (shown.eligibleForSeverance ? 'pellora.Yes' : 'pellora.No') | translate
            }}</pla-detail>
            <pla-detail [label]="'pellora.Notes' | translate">{{ shown.notes }}</pla-detail>
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class TerminationInfoPage {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly forms = inject(FormOpener);

  /**
   * Templates can't reach imported functions, so this one is exposed as a member.
   */
  protected readonly day = utcDayOf;
  protected readonly jobCode = WorkflowJobCode.Termination;
  protected readonly id = injectPersonId();
  protected readonly hubHref = hubHrefOf(this.id);
  private readonly profile = injectProfile(this.id);
  private readonly canView = follow(this.id, id =>
    this.rights.mayView(id, { own: true, team: 'CORE_TEAM_TERMINATION_VIEW' }),
  );
  protected readonly canEditTerminatedEmployee = follow(this.id, id =>
    this.rights.may(id, { own: false, team: ['CORE_TEAM_EMPLOYEE_JOB_AND_SALARY_EDIT'] }),
  );

  /** The id, once there is a termination that the user may see. */
  private readonly terminatedId = computed(
    () => !!this.canView() && !!this.profile.value()?.terminationInfo && this.id(),
  );
  /**
   * The false of terminatedId becomes null here, so the selector is built only from a real id.
   */
  private readonly record = follow(
    computed(() => this.terminatedId() || null),
    id => this.store.select(terminationRecords.select(id)),
  );
  protected readonly termination = computed(() => this.record()?.value);
  /**
   * An error of the profile comes first, since without a profile no record is selected.
   */
  protected readonly error = computed(() => this.profile.error() ?? this.record()?.error);
  /**
   * An error ends the loading. Otherwise it lasts until the right to view and the profile are
   * there. A profile without termination info then gives false, and the list can show its empty
   * text. With a termination, only loading === false ends it, so a record that isn't in the store
   * yet, whose state is undefined, counts as loading.
   */
  protected readonly isLoading = computed(
    () =>
      !this.error() &&
      (!this.canView() || !this.profile.value() || (!!this.terminatedId() && this.record()?.loading !== false)),
  );
  protected readonly editActions: AppBarAction[] = [
    { label: { translationKey: 'pellora.Edit' }, isPrimary: true, handler: () => this.editTermination() },
  ];

  constructor() {
    leaveWhenForbidden(this.canView);
    whenEntered(this.terminatedId, eeid => this.store.dispatch(terminationRecords.load({ eeid })));
  }

  /**
   * The profile is reloaded even if it failed or showed no termination, because terminatedId
   * depends on it. The record is requested only if there is an id for it now.
   */
  protected load(): void {
    this.profile.load();
    if (this.terminatedId()) this.store.dispatch(terminationRecords.load({ eeid: this.id() }));
  }

  private editTermination(): void {
    // The dynamic import fetches the form's code only when the form is opened.
    const form = async () => (await import('./termination-form.component')).TerminationFormComponent;
    // These values prove that there is something to edit, and serve as a fallback below.
    const [profile, termination] = [this.profile.value(), this.termination()];
    if (!profile || !termination) return;
    // The inputs are read again when the opener asks for them, so a reload in the meantime reaches
    // the form. If a signal has become empty by then, the values from the tap are used.
    void this.forms.open(form, () => ({
      profile: this.profile.value() ?? profile,
      termination: this.termination() ?? termination,
    }));
  }
}
