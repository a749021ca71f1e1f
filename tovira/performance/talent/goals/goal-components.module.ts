/*
 * Gathers the standalone row components for goals in one NgModule, so that a page gets the whole
 * set through a single import.
 */
import { NgModule } from '@angular/core';
import { GoalListItemComponent } from './goal-list-item.component';
import { ListItemProgressBarComponent } from './list-item-progress-bar.component';
import { TeamGoalListItemComponent } from './team-goal-list-item.component';

const ROWS = [GoalListItemComponent, ListItemProgressBarComponent, TeamGoalListItemComponent];

@NgModule({ imports: ROWS, exports: ROWS })
export class GoalComponentsModule {}
