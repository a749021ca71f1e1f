import { inject } from '@angular/core';
import type { ParamMap } from '@angular/router';
import { Store } from '@ngrx/store';
import { TeamNewsActions, selectTeamNewsDetail, selectTeamNewsError, selectTeamNewsLoading } from './team-news.slice';

/** For a page: loads the entry that the parameter `teamNewsId` names. */
export function injectShownTeamNews(params: ParamMap) {
  const store = inject(Store);
  const id = { teamNewsId: params.get('teamNewsId') ?? '' };
  const load = () => store.dispatch(TeamNewsActions.loadDetail(id));
  load();
  return {
    id: id.teamNewsId,
    load,
    detail: store.selectSignal(selectTeamNewsDetail(id)),
    loading: store.selectSignal(selectTeamNewsLoading(id)),
    error: store.selectSignal(selectTeamNewsError(id)),
  };
}
