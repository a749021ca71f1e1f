import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule, addDays, isoDay, type AppBarAction } from '@tovira/ui';
import { injectShownTeamNews } from './shown-team-news';
import { TaskDescriptionComponent } from './task-description.component';
import { TeamNewsActions, TeamNewsApiActions, teamNewsFeature } from './team-news.slice';

const DAYS_TO_DO = 7;

@Component({
  selector: 'pell-create-team-news-task',
  imports: [PlaForms, PlaSharedModule, TaskDescriptionComponent],
  template: `
    @let task = suggestedTaskDetails();
    <ion-header>
      <pla-app-bar
        [defaultHref]="detailsRoute"
        [pageTitle]="'mobile.team.news.newTask' | translate"
        [actions]="appBarActions()" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.team.news.noSuchTask"
        [items]="task"
        [loading]="shown.loading()"
        [error]="shown.error()"
        (reload)="shown.load()">
        @if (task) {
          <pla-detail [label]="shown.detail()?.employeeName"
            ><strong>{{ task.title }}</strong></pla-detail
          >
          <pla-task-description [description]="task.description" />
          <div class="pla-padded" [formGroup]="form">
            <pla-form-item>
              <pla-date-input
                formControlName="dueDate"
                [label]="'mobile.team.news.dueDate' | translate"
                required
                [pickableStartDate]="today" />
            </pla-form-item>
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class CreateTeamNewsTaskPage {
  private readonly store = inject(Store);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  private readonly isCreating = this.store.selectSignal(teamNewsFeature.selectIsCreatingTask);

  protected readonly shown = injectShownTeamNews(this.query);
  protected readonly today = isoDay(new Date());
  protected readonly form = new FormGroup({
    dueDate: new FormControl(isoDay(addDays(new Date(), DAYS_TO_DO)), {
      nonNullable: true,
      validators: Validators.required,
    }),
  });
  protected readonly detailsRoute = `/team-news/${encodeURIComponent(this.shown.id)}`;
  protected readonly suggestedTaskDetails = computed(() =>
    this.shown.detail()?.suggestedTasks.find(({ id }) => id === this.query.get('suggestedTaskId')),
  );
  protected readonly appBarActions = computed((): AppBarAction[] => {
    const task = this.suggestedTaskDetails();
    if (!task || task.isCreated || this.isCreating()) return [];
    return [
      {
        label: { translationKey: 'mobile.team.news.createTask' },
        isPrimary: true,
        handler: () => this.create(task.id),
      },
    ];
  });

  constructor() {
    const navigation = inject(NavigationDataService);
    inject(Actions)
      .pipe(ofType(TeamNewsApiActions.taskCreated), takeUntilDestroyed())
      .subscribe(() => navigation.explicitBack(this.detailsRoute));
  }

  private create(suggestedTaskId: string): void {
    this.form.markAllAsTouched();
    if (this.form.invalid) return;
    this.store.dispatch(
      TeamNewsActions.createTask({
        teamNewsId: this.shown.id,
        task: { suggestedTaskId, ...this.form.getRawValue() },
      }),
    );
  }
}
