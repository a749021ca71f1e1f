import { Injector, computed, inject, type Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { filter, of, startWith, switchMap } from 'rxjs';
import { MyselfProvider } from '../providers/myself-provider';

/** The employee whom a header is about. */
export function headerEmployee(employeeId: Signal<string | null | undefined>) {
  const injector = inject(Injector);
  const record = toSignal(
    toObservable(employeeId).pipe(
      // Until the record is there, nobody else's name stays.
      switchMap(id =>
        id ? injector.get(MyselfProvider).getById(id).pipe(filter(Boolean), startWith(null)) : of(null),
      ),
    ),
  );
  return {
    record,
    isTerminated: computed(() => !!record()?.terminationInfo?.terminationDate),
    /** Users are not told their own name. */
    name: computed(() => {
      const employee = record();
      if (!employee || employee.id === 'myself' || employeeId() === 'myself') return null;
      return [employee.preferredName || employee.firstName, employee.lastName].filter(Boolean).join(' ');
    }),
  };
}
