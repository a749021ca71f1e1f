import { effect, inject, untracked } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { TeamNewsActions, selectTeamNewsDetail, selectTeamNewsError, selectTeamNewsLoading } from './team-news.slice';

/** For a page: loads the entry with this id, and the next one if the id changes. */
export function injectShownTeamNews(id: () => string) {
  const store = inject(Store);
  const load = () => store.dispatch(TeamNewsActions.loadDetail({ teamNewsId: id() }));
  const selected = <T>(selectorFor: (query: { teamNewsId: string }) => (state: object) => T) =>
    injectSelection(() => selectorFor({ teamNewsId: id() }));
  effect(() => {
    id();
    untracked(load);
  });
  return {
    id,
    load,
    detail: selected(selectTeamNewsDetail),
    loading: selected(selectTeamNewsLoading),
    error: selected(selectTeamNewsError),
  };
}
