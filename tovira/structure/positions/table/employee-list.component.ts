import { Component, Input, signal, type Signal } from '@angular/core';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Incumbents } from '../list-events';

/** The employees of one position. Open it with `FormOpener`. */
@Component({
  selector: 'bs-pa-employee-list',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let shown = incumbents();
    <pla-form hideSubmitButton [title]="'cxhr.positionStructure.employeeLabel' | translate" [subtitle]="positionName">
      <pla-infinite-list
        lines="full"
        lblEmptyToken="cxhr.positionStructure.addEditPosition.noEmployees"
        [items]="shown.employees ?? []"
        [loading]="!shown.employees && !shown.failed"
        [error]="shown.failed"
        (reload)="retry()">
        @for (employee of shown.employees; track employee) {
          <zuv-list-item *plaInSteps="employee.employeeName" tabindex="-1">
            <pla-person-avatar
              slot="left"
              aria-hidden="true"
              [employeeId]="employee.employeeId"
              [initials]="employee.employeeName | plaInitials" />
            <p class="zuv-line-primary">{{ employee.employeeName }}</p>
            <p class="zuv-line-tertiary">
              {{ employee.employeeNumber }}{{ showsJobType && employee.jobType ? ' · ' + employee.jobType : '' }}
            </p>
            <p class="zuv-line-tertiary">
              {{
                'cxhr.positionStructure.employeeFteLabel' | translate | plaLabelled: (employee.employeeFte | plaNumber)
              }}
            </p>
          </zuv-list-item>
        }
      </pla-infinite-list>
    </pla-form>
  `,
})
export class EmployeeListComponent {
  @Input() positionName = '';
  @Input() showsJobType = false;
  @Input() incumbents: Signal<Incumbents> = signal({});
  @Input() retry: () => void = () => undefined;
}
