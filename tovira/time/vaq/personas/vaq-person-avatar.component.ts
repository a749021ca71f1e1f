/*
 * Shows an employee's avatar, made from their ids and name, and passes null on to it when there is
 * no employee.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectMyCoid } from '@tovira/core/people/employee-data.selectors';
import { makeUniqueId } from '@tovira/core/people/employee-id';
import { initialsOf } from '@tovira/ui/person-avatar/initials.pipe';
import { PersonAvatarComponent, type AvatarSize } from '@tovira/ui/person-avatar/person-avatar.component';
import { vaqNameOf, type VaqEmployee } from '../vaq-api';

/** The picture of a persona's employee. */
@Component({
  selector: 'vaq-person-avatar',
  imports: [PersonAvatarComponent],
  template: `<pla-person-avatar [employee]="shown()" [size]="size()" />`,
})
export class VaqPersonAvatarComponent {
  private readonly ownCompanyId = inject(Store).selectSignal(selectMyCoid);

  readonly employee = input<VaqEmployee | null>();
  readonly size = input<AvatarSize>('s');

  protected readonly shown = computed(() => {
    const employee = this.employee();
    if (!employee) return null;
    // An employee without a `coId` is taken to be in the signed-in user's own company.
    const { eeId, coId = this.ownCompanyId() ?? '' } = employee;
    // Without an `eeId` the id stays empty, as the company alone doesn't identify anyone, but the
    // initials are still made.
    return { id: eeId ? makeUniqueId(eeId, coId) : '', initials: initialsOf(vaqNameOf(employee)) };
  });
}
