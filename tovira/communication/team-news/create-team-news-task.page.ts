/*
 * Shows one suggested task of a team news entry and lets the user accept it with a due date. The
 * outer page reads both ids from the query and hands them to the form component, which loads the
 * entry and looks the task up in it. Submitting sends createTask through FormSubmission, and
 * success leads back to the entry's details.
 */
import { Component, computed, input } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { injectPage, injectQuery } from '@frame/navigation';
import { FormSubmission, PlaForms, PlaSharedModule, dayAfter, isoDay } from '@tovira/ui';
import { injectShownTeamNews } from './shown-team-news';
import { TaskDescriptionComponent } from './task-description.component';
import { TeamNewsActions, TeamNewsApiActions } from './team-news.slice';

/**
 * Passed to dayAfter with the current date to prefill the due date.
 */
const DAYS_TO_DO = 7;

@Component({
  selector: 'pell-create-team-news-task-form',
  imports: [PlaForms, PlaSharedModule, TaskDescriptionComponent],
  template: `
    @let task = suggestedTaskDetails();
    <pla-form
      [title]="'mobile.team.news.newTask' | translate"
      [subtitle]="[shown.detail()?.employeeName, task?.title]"
      [defaultHref]="detailsRoute()"
      [submitLabel]="'mobile.team.news.createTask' | translate"
      [hideSubmitButton]="!task || task.isCreated"
      [submission]="submission">
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.team.news.noSuchTask"
        [items]="task"
        [loading]="shown.loading()"
        [error]="error()"
        (reload)="shown.load()">
        @if (task) {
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
  styles: ':host { display: contents; }',
})
export class CreateTeamNewsTaskFormComponent {
  private readonly page = injectPage();

  readonly teamNewsId = input.required<string>();
  readonly suggestedTaskId = input.required<string | null>();

  /**
   * Takes the input signal itself, not its value: a required input throws when read before it is
   * set, and the signal lets a changed id start a new load.
   */
  protected readonly shown = injectShownTeamNews(this.teamNewsId);
  protected readonly today = isoDay(new Date());
  protected readonly form = new FormGroup({
    dueDate: new FormControl(dayAfter(new Date(), DAYS_TO_DO), {
      nonNullable: true,
      validators: Validators.required,
    }),
  });
  /**
   * Encoding keeps an id with a slash in one path segment: 'a/b' gives '/team-news/a%2Fb'.
   */
  protected readonly detailsRoute = computed(() => `/team-news/${encodeURIComponent(this.teamNewsId())}`);
  /**
   * Undefined until the entry has loaded, or if it has no such task. String() lets a numeric id in
   * the answer match the text from the query, so 12 matches '12'. A null query value matches
   * nothing.
   */
  protected readonly suggestedTaskDetails = computed(() =>
    this.shown.detail()?.suggestedTasks?.find(({ id }) => String(id) === this.suggestedTaskId()),
  );
  /** If there is no such news, there is no such task either, and trying again is useless. */
  protected readonly error = computed(() => {
    const error = this.shown.error() as { status?: number } | null;
    // A 404 turns into null, while a 500 or an error without a status passes through to the list.
    return error?.status === 404 ? null : error;
  });
  protected readonly submission = new FormSubmission();

  protected async create(suggestedTaskId: string): Promise<void> {
    if (this.form.invalid) return;
    const task = { suggestedTaskId, ...this.form.getRawValue() };
    const isCreated = await this.submission.send(
      TeamNewsActions.createTask({ teamNewsId: this.teamNewsId(), task }),
      TeamNewsApiActions.taskCreated,
      TeamNewsApiActions.taskFailed,
    );
    // After a failure the user stays on the form, with the chosen date still in it.
    if (isCreated) this.page.leave(this.detailsRoute());
  }
}

/** The query names the news and the suggested task. Each task has a form of its own. */
@Component({
  selector: 'pell-create-team-news-task',
  imports: [CreateTeamNewsTaskFormComponent],
  template: `
    @for (key of [teamNewsId() + ' ' + suggestedTaskId()]; track key) {
      <pell-create-team-news-task-form [teamNewsId]="teamNewsId() ?? ''" [suggestedTaskId]="suggestedTaskId()" />
    }
  `,
})
export class CreateTeamNewsTaskPage {
  protected readonly teamNewsId = injectQuery('teamNewsId');
  protected readonly suggestedTaskId = injectQuery('suggestedTaskId');
}
