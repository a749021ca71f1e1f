import { Injector, computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, map, of, startWith, switchMap } from 'rxjs';
import { MyselfProvider } from '../providers/myself-provider';
import { titleLine, type Subtitle } from './title-line';

const MYSELF = 'myself';
const personOf = (employeeId: string) => employeeId.split('|')[0];

/**
 * The employee whom a header or a form is about, however the page was opened, and the line below the title: their name,
 * then the subtitle, such as the day.
 */
export function headerEmployee(
  employeeId: Signal<string | null | undefined>,
  subtitle: () => Subtitle | undefined = () => null,
) {
  const injector = inject(Injector);
  const shown = toSignal(
    toObservable(employeeId).pipe(
      switchMap(id => {
        if (!id) return of(null);
        const employees = injector.get(MyselfProvider);
        // Removes the previous employee's name until the record has loaded.
        return combineLatest([employees.getById(id), employees.getById(MYSELF)]).pipe(
          map(([record, myself]) => ({
            record,
            isMyself: id === MYSELF || (!!myself && personOf(id) === personOf(myself.id)),
          })),
          startWith(null),
        );
      }),
    ),
  );
  const record = computed(() => shown()?.record);
  /** Null on the user's own pages, which don't show their name. */
  const name = computed(() => {
    const employee = record();
    if (!employee || shown()?.isMyself) return null;
    return [employee.preferredName || employee.firstName, employee.lastName].filter(Boolean).join(' ');
  });
  return {
    record,
    isTerminated: computed(() => !!record()?.terminationInfo?.terminationDate),
    name,
    line: computed(() => titleLine(name(), subtitle())),
  };
}
