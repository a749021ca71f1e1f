import { computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { MyselfDataService, ProfileAccessHelper, makeUniqueId } from '@tovira/core/people';
import type { AppBarAction } from '@tovira/ui';
import { distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { COMMENT_ACTION_CODE } from '../inbox-api';
import {
  InboxActionChosen,
  InboxActionFailed,
  InboxActionSucceeded,
  LoadInboxItemDetails,
  SubmitInboxItemAction,
  type InboxDetailsKind,
} from '../inbox.actions';
import { getInboxItemDetails } from '../inbox.slice';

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
  private readonly myId = toSignal(inject(MyselfDataService).getMyDefaultId());
  private readonly selfHref$ = inject(ActivatedRoute).queryParamMap.pipe(
    map(query => decoded(query.get('selfHref'))),
    distinctUntilChanged(),
  );
  private readonly isSubmitting = toSignal(
    inject(Actions).pipe(
      ofType(SubmitInboxItemAction, InboxActionSucceeded, InboxActionFailed),
      map(({ type }) => type === SubmitInboxItemAction.type),
    ),
  );
  private readonly state;

  readonly selfHref = toSignal(this.selfHref$, { initialValue: '' });
  /** Hidden after a failed reload, because somebody may have decided the item meanwhile. */
  readonly item = computed(() => (this.state()?.error ? undefined : this.state()?.value));
  readonly isLoading = computed(() => !!this.state()?.loading);
  readonly isError = computed(() => !!this.state()?.error);

  readonly actions = computed((): AppBarAction[] => {
    const item = this.item();
    if (!item || this.isLoading() || this.isSubmitting()) return [];
    return (item.actions ?? []).map(action => ({
      label: { value: action.name },
      isPrimary: action.code !== COMMENT_ACTION_CODE,
      handler: () => this.store.dispatch(InboxActionChosen({ item, action })),
    }));
  });

  constructor(private readonly kind: InboxDetailsKind) {
    this.state = toSignal(
      this.selfHref$.pipe(
        switchMap(href => (href ? this.store.select(getInboxItemDetails({ kind, selfHref: href })) : of(null))),
      ),
    );
    this.selfHref$.pipe(takeUntilDestroyed()).subscribe(() => this.reload());
  }

  reload(): void {
    if (this.selfHref()) this.store.dispatch(LoadInboxItemDetails({ kind: this.kind, selfHref: this.selfHref() }));
  }

  goToProfile(eeid: string): void {
    this.profiles.navigateToProfileIfPermitted(this.myId() ?? '', makeUniqueId(eeid, this.item()!.coid));
  }
}
