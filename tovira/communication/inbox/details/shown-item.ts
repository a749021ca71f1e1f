import { computed, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PageHistory, injectPage, injectQuery } from '@frame/navigation';
import { isGone } from '@frame/state/loadable';
import { ToastController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  MyselfDataService,
  PLEmployeeService,
  ProfileAccessHelper,
  employeeDataFeature,
  isSamePersonById,
} from '@tovira/core/people';
import type { AppBarAction } from '@tovira/ui';
import { catchError, filter, map, of } from 'rxjs';
import { COMMENT_ACTION_CODE } from '../inbox-api';
import {
  InboxActionChosen,
  InboxActionFailed,
  InboxActionSucceeded,
  LoadInboxItemDetails,
  type InboxDetailsKind,
} from '../inbox.actions';
import { getInboxItemDetails, inboxFeature, selfHrefOf } from '../inbox.slice';
import { injectPersonIdOf } from '../../person-ids';

/** After these, the request still waits for the user's decision. */
const LEAVE_UNDECIDED = [COMMENT_ACTION_CODE, 'OWN'];

function decoded(text: string | null): string {
  try {
    return decodeURIComponent(text ?? '');
  } catch {
    return '';
  }
}

/** For a detail page: the item that the query's `selfHref` names, and what can be done with it. */
export class ShownInboxItem {
  private readonly store = inject(Store);
  private readonly profiles = inject(ProfileAccessHelper);
  private readonly toasts = inject(ToastController);
  private readonly page = injectPage();
  private readonly history = inject(PageHistory);
  private readonly myId = toSignal(inject(MyselfDataService).getMyDefaultId());
  private readonly query = injectQuery('selfHref');
  private readonly status = injectQuery('status');
  private readonly personId = injectPersonIdOf();
  private readonly people = inject(PLEmployeeService);
  private readonly employees = this.store.selectSignal(employeeDataFeature.selectEmployees);
  private readonly submitting = this.store.selectSignal(inboxFeature.selectSubmitting);

  readonly selfHref = computed(() => decoded(this.query()));
  private readonly details = computed(() =>
    this.store.selectSignal(getInboxItemDetails({ kind: this.kind, selfHref: this.selfHref() })),
  );
  private readonly state = computed(() => this.details()());

  /** An item's own link may differ from the address that it was fetched from. */
  private readonly itemHref = computed(() => {
    const item = this.state().value;
    return item ? selfHrefOf(item) : this.selfHref();
  });

  readonly item = computed(() => (isGone(this.error()) ? undefined : this.state().value));
  readonly isLoading = computed(() => this.state().loading);
  readonly error = computed(() => this.state().error);
  /** The name of the decision or comment that is being sent for this item. */
  readonly submitted = computed(() => this.submitting()[this.itemHref()]?.name);

  readonly actions = computed((): AppBarAction[] => {
    const item = this.item();
    // Until a failed reload has succeeded: somebody may have decided the item meanwhile.
    if (!item || this.error() || (this.isLoading() && !this.submitted())) return [];
    return (item.actions ?? []).map(action => ({
      label: { value: action.name },
      isPrimary: action.code !== COMMENT_ACTION_CODE,
      handler: () => this.store.dispatch(InboxActionChosen({ item, action })),
    }));
  });

  constructor(private readonly kind: InboxDetailsKind) {
    effect(() => {
      this.selfHref();
      untracked(() => {
        this.reload();
        void this.hideSuccess();
      });
    });
    inject(Actions)
      .pipe(
        ofType(InboxActionSucceeded, InboxActionFailed),
        filter(({ payload }) => selfHrefOf(payload.item) === this.itemHref()),
        takeUntilDestroyed(),
      )
      .subscribe(({ type, payload }) => {
        const isDecided = type === InboxActionSucceeded.type && !LEAVE_UNDECIDED.includes(payload.action.code);
        if (isDecided && this.page.isShown()) this.page.leave(this.listUrl());
        else this.reload();
      });
  }

  reload(): void {
    if (this.selfHref()) this.store.dispatch(LoadInboxItemDetails({ kind: this.kind, selfHref: this.selfHref() }));
  }

  /** Somebody whom the app hasn't met yet may work for another company, which a search for their name tells. */
  goToProfile(eeid: string): void {
    const { byEmployeeId, byEmployeeName, approvers = [] } = this.item()!;
    const name = eeid === byEmployeeId ? byEmployeeName : approvers.find(approver => approver.eeid === eeid)?.name;
    const isKnown = Object.keys(this.employees()).some(id => isSamePersonById(id, eeid));
    const found$ = isKnown || !name ? of([]) : this.people.search({ query: name }).pipe(map(page => page.employees));
    found$.pipe(catchError(() => of([]))).subscribe(found => {
      const id = found.find(person => isSamePersonById(person.id, eeid))?.id ?? this.personId(eeid);
      if (id && this.page.isShown()) this.profiles.navigateToProfileIfPermitted(this.myId() ?? '', id);
    });
  }

  /** Where the user has chosen the item. If a notification has opened it, its address names no status. */
  private listUrl(): string {
    return (this.status() && this.history.previousUrl()) || '/inbox';
  }

  /** The message about the last decision would cover the buttons for this one. */
  private async hideSuccess(): Promise<void> {
    const toast = await this.toasts.getTop();
    if (toast?.color === 'success') await toast.dismiss();
  }
}
