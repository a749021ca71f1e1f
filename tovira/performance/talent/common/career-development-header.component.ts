import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { EmployeeDataService, MyselfDataService, isSamePersonById } from '@tovira/core/people';
import { PlaSharedModule, type AppBarActions } from '@tovira/ui';
import { filter, switchMap, take, tap } from 'rxjs';

/** The app bar of the talent pages; it goes into their `ion-header`. It names the employee, unless that is the user. */
@Component({
  selector: 'pla-career-development-header',
  imports: [PlaSharedModule],
  template: `
    <pla-app-bar
      [defaultHref]="defaultUrl()"
      [pageTitle]="pageTitle()"
      [employeeId]="isSamePersonById(employeeId(), myId()) ? null : employeeId()"
      [actions]="actions()" />
  `,
  styles: ':host { display: block; }',
})
export class CareerDevelopmentHeaderComponent {
  private readonly employees = inject(EmployeeDataService);
  protected readonly myId = toSignal(inject(MyselfDataService).getMyId());
  protected readonly isSamePersonById = isSamePersonById;

  readonly employeeId = input<string | null>();
  readonly defaultUrl = input<string | null>();
  readonly pageTitle = input<string | null>();
  readonly actions = input<AppBarActions>();

  constructor() {
    // If a link has opened this page, the person's record may not be loaded yet.
    toObservable(this.employeeId)
      .pipe(
        filter(Boolean),
        switchMap(id =>
          this.employees.getEmployeeById(id).pipe(
            take(1),
            tap(record => record || this.employees.loadEmployee(id)),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe();
  }
}
