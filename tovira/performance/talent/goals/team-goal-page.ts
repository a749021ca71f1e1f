/*
 * Loads a team goal by the goalId of the page's params and offers it both as an observable and as
 * a signal, along with the rights that decide what is shown of its assignees.
 */
import { Directive, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { map } from 'rxjs';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { LoadTeamGoalDetail } from '../store/talent.actions';
import { AWAITED_DETAIL, selectTeamGoalDetail } from '../store/talent.slice';
import { getCreatedByName } from '../talent-api';

/** What the two pages that list a team goal's assignees share. */
@Directive()
export abstract class TeamGoalPage extends TalentPage {
  protected readonly getCreatedByName = getCreatedByName;
  /**
   * Has to stay above detail and canUpdateProgress$, because field initialisers run in order and
   * both are built from it.
   */
  protected readonly detail$ = this.select(({ goalId }) => selectTeamGoalDetail(goalId));
  protected readonly detail = toSignal(this.detail$, { initialValue: AWAITED_DETAIL });

  readonly canSeeAssigneeDetail$ = inject(FeatureFlagsService).isOn('TALENT_MGR_GOALS_READ');
  /**
   * False as long as no goal has loaded, so progress stays hidden until the right is known.
   */
  readonly canUpdateProgress$ = this.detail$.pipe(map(({ value }) => !!value?.canUpdateProgress));

  protected load({ goalId }: TalentParams): void {
    this.store.dispatch(LoadTeamGoalDetail({ goalId }));
  }
}
