/*
 * Shows the manager of one employee as a list row, with a button to the org chart beside it if
 * that page is enabled. Each piece of manager state is a signal that follow derives from the id
 * input, so a new id drops the old manager, loaded flag and error together. The card mostly reads:
 * it calls loadManager only when the list asks for a reload.
 */
import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { EmployeeDataService, type EmployeeId, type EmployeeRecord } from '@tovira/core/people';
import { EmployeeListItemComponent } from '@tovira/core/people/employee-list-item.component';
import { PlaSharedModule } from '@tovira/ui';
import { map } from 'rxjs';
import { follow } from '../follow';

/** An employee's manager, with the ways to their hub and to the org chart. The page loads the manager. */
@Component({
  selector: 'pla-manager-card',
  imports: [EmployeeListItemComponent, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'pellora.Manager' | translate" />
    <pla-infinite-list
      messageWrapInCard
      lblEmptyToken="mobile.people.noManager"
      [items]="manager()"
      [loading]="!managersLoaded()"
      [error]="error()"
      (reload)="load()">
      @if (manager(); as manager) {
        <div class="row">
          <pla-employee-list-item [employee]="manager" />
          @if (hasOrgChart()) {
            <zuv-button
              iconOnly
              emphasis="low"
              [attr.aria-label]="'mobile.person.viewInOrgChart' | translate"
              (zuvMenuTrigger)="gotoPersonInOrgChart(manager)">
              <zuv-icon slot="icon-only" name="hierarchy" />
            </zuv-button>
          }
        </div>
      }
    </pla-infinite-list>
  `,
  styles: `
    .row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      padding-inline-end: var(--zuv_ref_spacing_08);
    }
  `,
})
export class ManagerCardComponent {
  private readonly employeeDataSvc = inject(EmployeeDataService);
  private readonly navigation = inject(NavigationDataService);

  readonly id = input.required<EmployeeId>();

  /**
   * Undefined until the answer arrives, which keeps the button hidden for that time.
   */
  protected readonly hasOrgChart = toSignal(inject(PagesService).isPageEnabled('OrgChartPage'));
  /**
   * The template takes undefined as not loaded, so after a change of id the list counts as loading
   * until the flag for the new id arrives.
   */
  protected readonly managersLoaded = follow(this.id, id =>
    this.employeeDataSvc.getManagersLoadedById().pipe(map(isLoaded => isLoaded(id))),
  );
  protected readonly manager = follow(this.id, id =>
    this.employeeDataSvc.getManagerById().pipe(map(managerOf => managerOf(id))),
  );
  protected readonly error = follow(this.id, id => this.employeeDataSvc.getManagerError(id));

  protected load(): void {
    this.employeeDataSvc.loadManager(this.id());
  }

  /**
   * Takes the manager's own record, so the chart opens with the manager's id and not with that of
   * the employee in the id input.
   */
  protected gotoPersonInOrgChart({ id }: EmployeeRecord): void {
    this.navigation.forward('OrgChartPage', { queryParams: { employeeId: id } });
  }
}
