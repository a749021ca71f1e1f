/*
 * Shows the avatar or the full name of an employee of whom only the name used as key is known.
 * Both components get the details from the store through one helper, which requests them when they
 * are missing, and they update once the details arrive.
 */
import { Component, computed, effect, inject, input, untracked, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { PersonAvatarComponent, type AvatarSize } from '@tovira/ui/person-avatar/person-avatar.component';
import { LoadPtaEmployeeLookup, selectPlaEmployeeIds, selectPtaEmployeeLookups } from './pta-employees.slice';

/** The lookup of an employee. Requests it if the store doesn't have it yet. */
function lookupOf(empName: Signal<string | null | undefined>) {
  // Uses `inject` and `effect`, so it has to be called in an injection context, such as a field
  // initializer.
  const store = inject(Store);
  const lookups = store.selectSignal(selectPtaEmployeeLookups);
  effect(() => {
    const name = empName();
    // Untracked, so that only a new name triggers a request, not every change of the lookups.
    untracked(() => name && !lookups()[name] && store.dispatch(LoadPtaEmployeeLookup({ empName: name })));
  });
  return computed(() => lookups()[empName() ?? ''] as ReturnType<typeof lookups>[string] | undefined);
}

@Component({
  selector: 'pta-employee-avatar',
  imports: [PersonAvatarComponent],
  template: `<pla-person-avatar [employeeId]="employeeId()" [initials]="initials()" [size]="size()" />`,
})
export class PtaEmployeeAvatarComponent {
  private readonly identities = inject(Store).selectSignal(selectPlaEmployeeIds);

  readonly empName = input<string | null>();
  readonly size = input<AvatarSize>('s');

  private readonly lookup = lookupOf(this.empName);

  /**
   * Null until both the lookup and the identity are there. An `eeid` of 7 and a `coid` of 3 give
   * `7|3`.
   */
  protected readonly employeeId = computed(() => {
    const identity = this.identities()[this.lookup()?.id ?? ''];
    return identity ? `${identity.eeid}|${identity.coid}` : null;
  });

  /**
   * Takes the first and the last word: Ida Marie Berg gives IB, Ida alone gives I.
   */
  protected readonly initials = computed(() => {
    const [first = '', ...others] = this.lookup()?.fullname.split(' ') ?? [];
    return first.charAt(0) + (others.at(-1)?.charAt(0) ?? '');
  });
}

@Component({ selector: 'pta-employee-full-name', template: `{{ lookup()?.fullname }}` })
export class PtaEmployeeFullNameComponent {
  readonly empName = input<string | null>();

  protected readonly lookup = lookupOf(this.empName);
}
