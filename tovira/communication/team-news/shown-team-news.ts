import { inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { ParamMap } from '@angular/router';
import { Store, type Selector } from '@ngrx/store';
import { distinctUntilChanged, map, switchMap, type Observable } from 'rxjs';
import { TeamNewsActions, selectTeamNewsDetail, selectTeamNewsError, selectTeamNewsLoading } from './team-news.slice';

/** For a page: loads and follows the entry that the parameter `teamNewsId` names. */
export function injectShownTeamNews(params$: Observable<ParamMap>) {
  const store = inject(Store);
  const id$ = params$.pipe(
    map(params => params.get('teamNewsId') ?? ''),
    distinctUntilChanged(),
  );
  const id = toSignal(id$, { initialValue: '' });
  const follow = <Value>(selector: (props: { teamNewsId: string }) => Selector<object, Value>) =>
    toSignal(id$.pipe(switchMap(teamNewsId => store.select(selector({ teamNewsId })))));
  const load = () => store.dispatch(TeamNewsActions.loadDetail({ teamNewsId: id() }));
  id$.pipe(takeUntilDestroyed()).subscribe(load);
  return {
    id,
    load,
    detail: follow(selectTeamNewsDetail),
    loading: follow(selectTeamNewsLoading),
    error: follow(selectTeamNewsError),
  };
}
