import { ElementRef, computed, effect, inject, untracked, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ToastType } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { isGone } from '@frame/state/loadable';
import { keepCurrent } from '@frame/state/shown-data';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  EmployeeApiLoadEmployee,
  EmployeeApiLoadEmployeeFail,
  EmployeeApiLoadEmployeeSuccess,
  EmployeeDataService,
  MYSELF,
  extractIds,
  selectCompleteId,
  type EmployeeId,
} from '@tovira/core/people';
import { ToastService } from '@tovira/ui';
import { filter, map } from 'rxjs';
import { follow } from '../follow';

/** The path parameter and the query that name an employee at the gateway. */
export function addressOf(id: EmployeeId, params: Record<string, string> = {}) {
  const { eeid, coid } = extractIds(id);
  return { params: { eeid, ...params }, query: { coid: coid || null } };
}

/** Calls `entered` once the employee of the page is known, and again each time the user returns to the page. */
export function whenEntered(id: Signal<EmployeeId | false | undefined>, entered: (id: EmployeeId) => void): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const enter = (key = id()) => key && untracked(() => entered(key));
  effect(() => enter());
  whenReturned(host, enter);
}

/** Calls `returned` each time the user returns to the page with this element. */
export function whenReturned(page: HTMLElement, returned: () => void): void {
  page.addEventListener('ionViewDidLeave', () =>
    page.addEventListener('ionViewWillEnter', () => returned(), { once: true }),
  );
}

/** Opens the home page in place of one that the user may not see: with Back, they would be sent home from it again. */
export const replaceWithHome = (navigation: NavigationDataService) =>
  navigation.setRootPage('HomePage', { replaceUrl: true });

/** Sends the user home as soon as it is known that they may not see the page. */
export function leaveWhenForbidden(mayView: Signal<boolean | undefined>): void {
  const [navigation, toasts] = [inject(NavigationDataService), inject(ToastService)];
  effect(() => {
    if (mayView() !== false) return;
    untracked(() => {
      replaceWithHome(navigation);
      toasts.showToastLocalized({ translationKey: 'mobile.http.noPermission', type: ToastType.Danger });
    });
  });
}

/** An employee's profile, kept current. */
export function injectProfile(id: Signal<EmployeeId>) {
  const employees = inject(EmployeeDataService);
  const store = inject(Store);
  const error = follow(
    computed(() => id() || MYSELF),
    key => employees.getEmployeeError(key),
  );
  const profile = follow(id, key => employees.getProfileById(key));
  const value = computed(() => (isGone(error()) ? null : profile()));
  const completeId = follow(id, key => store.select(selectCompleteId(key)));
  const isLoading = toSignal(
    inject(Actions).pipe(
      ofType(EmployeeApiLoadEmployee, EmployeeApiLoadEmployeeSuccess, EmployeeApiLoadEmployeeFail),
      filter(({ payload }) =>
        [id() || MYSELF, completeId()].includes('profile' in payload ? payload.profile.id : payload.id),
      ),
      map(({ type }) => type === EmployeeApiLoadEmployee.type),
    ),
    { initialValue: false },
  );
  const load = () => employees.loadEmployee(id() || MYSELF);
  // Opening any of these pages requests the profile, often before this can notice it.
  keepCurrent(() => ({ loaded: !!value(), loading: isLoading(), error: error() }), load, { isNew: true });
  return { value, error, load };
}
