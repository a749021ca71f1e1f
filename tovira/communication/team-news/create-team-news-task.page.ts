import { Component, DestroyRef, computed, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { FormSubmission, PlaForms, PlaSharedModule, addDays, isoDay } from '@tovira/ui';
import { injectShownTeamNews } from './shown-team-news';
import { TaskDescriptionComponent } from './task-description.component';
import { TeamNewsActions, TeamNewsApiActions } from './team-news.slice';

const DAYS_TO_DO = 7;

@Component({
  selector: 'pell-create-team-news-task',
  imports: [PlaForms, PlaSharedModule, TaskDescriptionComponent],
  template: `
    @let task = suggestedTaskDetails();
    <pla-form
      [title]="'mobile.team.news.newTask' | translate"
      [defaultHref]="detailsRoute"
      [submitLabel]="'mobile.team.news.createTask' | translate"
      [hideSubmitButton]="!task || task.isCreated"
      [submission]="submission">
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
          <form class="pla-padded" [formGroup]="form" (ngSubmit)="create(task.id)">
            <pla-form-item>
              <pla-date-input
                formControlName="dueDate"
                [label]="'mobile.team.news.dueDate' | translate"
                required
                [pickableStartDate]="today" />
            </pla-form-item>
          </form>
        }
      </pla-infinite-list>
    </pla-form>
  `,
})
export class CreateTeamNewsTaskPage {
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  private readonly navigation = inject(NavigationDataService);
  private readonly lifetime = inject(DestroyRef);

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
  protected readonly submission = new FormSubmission();

  protected async create(suggestedTaskId: string): Promise<void> {
    if (this.form.invalid) return;
    const task = { suggestedTaskId, ...this.form.getRawValue() };
    const isCreated = await this.submission.send(
      TeamNewsActions.createTask({ teamNewsId: this.shown.id, task }),
      TeamNewsApiActions.taskCreated,
      TeamNewsApiActions.taskFailed,
    );
    if (isCreated && !this.lifetime.destroyed) this.navigation.explicitBack(this.detailsRoute);
  }
}
