import { Component, computed, input } from '@angular/core';
import { PersonAvatarComponent, type AvatarSize } from '@tovira/ui/person-avatar/person-avatar.component';
import type { VaqEmployee } from '../vaq-api';

/** The picture of a persona's employee. */
@Component({
  selector: 'vaq-person-avatar',
  imports: [PersonAvatarComponent],
  template: `<pla-person-avatar [employee]="shown()" [size]="size()" />`,
})
export class VaqPersonAvatarComponent {
  readonly employee = input<VaqEmployee | null>();
  readonly size = input<AvatarSize>('s');

  protected readonly shown = computed(() => {
    const employee = this.employee();
    if (!employee) return null;
    const { eeId, coId, preferredFirstName, firstName, lastName } = employee;
    return { id: `${eeId}|${coId}`, initials: (preferredFirstName || firstName).charAt(0) + lastName.charAt(0) };
  });
}
