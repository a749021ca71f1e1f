/*
 * Shows an employee's employment page once the user's identity has been confirmed, and a locked
 * placeholder with a button until then. The id comes from the route, and profile, job information
 * and load state follow it. From these the page derives error, loading and loaded, which drive the
 * list, and the sections inside load their own details by id. Pulling to refresh requests profile
 * and employment data again.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { EmployeeDataService, MYSELF } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { EmploymentTimelinePreviewComponent } from '../history/employment-timeline-preview.component';
import { hubHrefOf, injectPersonId } from '../page-route';
import { EmployeeInfoService } from './employee-info.service';
import { JobSalarySectionComponent, PayrollSectionComponent, SalarySectionComponent } from './employment-sections';
import { ManagerCardComponent } from './manager-card.component';

@Component({
  selector: 'pla-employment-page',
  imports: [
    EmploymentTimelinePreviewComponent,
    JobSalarySectionComponent,
    ManagerCardComponent,
    PayrollSectionComponent,
    PlaSharedModule,
    SalarySectionComponent,
  ],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="hubHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.person.employmentInfo' | translate" />
    </ion-header>
    <ion-content>
      @if (isConfirmed()) {
        <pla-infinite-list
          [wrapInCard]="false"
          [items]="isLoaded()"
          [loading]="isLoading()"
          [error]="error()"
          (refreshData)="load()">
          @if (isLoaded()) {
            <pla-job-salary-section [id]="id()" />
            <pla-salary-section [id]="id()" />
            <pla-payroll-section [id]="id()" />
            <pla-manager-card [id]="id()" />
            <pla-employment-timeline-preview [id]="id()" />
          }
        </pla-infinite-list>
      } @else {
        <pla-list-placeholder icon="lock" showAction lblActionButton="pellora.Continue" (action)="confirmIdentity()">
          {{ 'mobile.reauth.confirmNow' | translate }}
        </pla-list-placeholder>
      }
    </ion-content>
  `,
})
export class EmploymentPage {
  private readonly employees = inject(EmployeeDataService);
  private readonly employeeInfoService = inject(EmployeeInfoService);

  private readonly auth = inject(AuthManagementService);

  /** The hub asks before it opens this page. An address, or the browser's Forward, leads here without a question. */
  protected readonly isConfirmed = signal(this.auth.hasConfirmedIdentity());
  protected readonly id = injectPersonId();
  protected readonly hubHref = hubHrefOf(this.id);

  private readonly profile = follow(this.id, id => this.employees.getProfileById(id));
  /**
   * The id can be empty, in which case the error is looked up under `MYSELF`, the same key that
   * `load` uses for its request.
   */
  private readonly profileError = follow(
    computed(() => this.id() || MYSELF),
    id => this.employees.getEmployeeError(id),
  );
  private readonly jobInfo = follow(this.id, id => this.employeeInfoService.getJobInfo$(id));
  private readonly state = follow(this.id, id => this.employeeInfoService.getLoad$(id));

  /**
   * An error of the employment request takes precedence over one of the profile.
   */
  protected readonly error = computed(() => this.state()?.error ?? this.profileError());
  /**
   * `!== false` makes a missing load state count as loading, so the spinner shows before the first
   * request is recorded. An error ends the loading, whatever the other values are.
   */
  protected readonly isLoading = computed(() => !this.error() && (this.state()?.loading !== false || !this.profile()));
  /**
   * Job information already in the store keeps the sections visible during a refresh, and even if
   * that refresh fails. Without it the request must have ended without error: with a profile,
   * `loading: false` and null job information this is true, and the job section makes do with the
   * profile.
   */
  protected readonly isLoaded = computed(
    () => !!this.profile() && (!!this.jobInfo() || (!this.isLoading() && !this.error())),
  );

  /** The page stays alive below others, and Back may show it after the confirmation has expired. */
  ionViewWillEnter(): void {
    this.isConfirmed.set(this.auth.hasConfirmedIdentity());
  }

  /**
   * The callback unlocks the page, so the placeholder stays if the confirmation doesn't succeed.
   */
  protected confirmIdentity(): void {
    this.auth.performHighRiskTask(() => this.isConfirmed.set(true), true);
  }

  /**
   * The profile can be requested without an id, by way of `MYSELF`. The employment data is stored
   * by complete id, so that request is skipped while the id is empty.
   */
  protected load(): void {
    this.employees.loadEmployee(this.id() || MYSELF);
    if (this.id()) this.employeeInfoService.load(this.id());
  }
}
