/*
 * Shows the workforce continuity form for a route and takes the user on once it has been sent. The
 * container does the form's work and emits the server's response. The page hands that to the
 * helper service, which announces the submission to the store and then opens the thanks page with
 * the response in the navigation state.
 */
import { Component, Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ActivatedRoute } from '@angular/router';
import { withPayload } from '@frame/contracts';
import { Store, createAction } from '@ngrx/store';
import { MyselfDataService, extractIds } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { take } from 'rxjs';
import type { SubmissionResponse } from './continuity-api';
import { EmployeeStatusFormContainerComponent } from './employee-status-form-container.component';

const EmployeeStatusSubmitted = createAction(
  '[Workforce Continuity] Status Submitted',
  withPayload<{ employeeId: string }>(),
);

@Injectable({ providedIn: 'root' })
export class EmployeeStatusFormHelperService {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly myself = inject(MyselfDataService);

  /**
   * The response travels under the state key `response`, which the thanks page reads by the same
   * name, so the two must change together. `take(1)` matters because a second emission of the id
   * would dispatch the action and navigate again.
   */
  formSubmitSuccessHandler(response: SubmissionResponse): void {
    this.myself
      .getMyId()
      .pipe(take(1))
      .subscribe(id => {
        this.store.dispatch(EmployeeStatusSubmitted({ employeeId: extractIds(id).eeid }));
        // Going back must not lead to a form that has been sent.
        void this.router.navigateByUrl('/workforce-continuity/thanks', { state: { response }, replaceUrl: true });
      });
  }
}

/** The form that the route names, or the current one. */
@Component({
  selector: 'pla-workforce-continuity-form-page',
  imports: [EmployeeStatusFormContainerComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/home" [pageTitle]="'mobile.people.safety.howAreYou' | translate"
    /></ion-header>
    <ion-content>
      <pla-section
        ><pell-employee-status-form-container
          [formId]="formId"
          (formSubmitSuccess)="employeeStatusFormHelperService.formSubmitSuccessHandler($event)"
      /></pla-section>
    </ion-content>
  `,
})
export class WorkforceContinuityFormPage {
  protected readonly employeeStatusFormHelperService = inject(EmployeeStatusFormHelperService);
  /**
   * Read once, when the page is created: a later change of the parameter on the same instance
   * isn't followed. A route without the parameter gives `current`.
   */
  protected readonly formId = inject(ActivatedRoute).snapshot.paramMap.get('formId') ?? 'current';
}
