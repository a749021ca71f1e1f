/*
 * Shows a form for the title, assignee and due day of an action item, and saves it as a new item
 * or a change. Whether an item was passed in decides between the two, for the labels as well as
 * for the request. The form works with calendar days, while items hold exact times, so the date is
 * converted on the way in and out. The submission object runs the request and is shared with the
 * form's frame.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { tap } from 'rxjs';
import type { PerformanceUser } from '../core';
import { dueTimeOf } from '../shared/due-time';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../shared/performance.pipes';
import { ActionItemService } from './action-item.service';
import { ACTION_ITEM_TITLE_MAX_LENGTH, type ActionItem } from './action-items-api';
import { dueDayOf } from './due-days';

/** Adds or changes an item between two people, then closes its modal with the item's id as `data`. */
@Component({
  selector: 'pla-action-item-form',
  imports: [PerformanceFirstNamePipe, PerformanceFullNamePipe, PlaForms, PlaSharedModule],
  host: { class: 'ion-page' },
  template: `
    @let name = participant() | performanceFullName;
    <pla-form
      [title]="
        (actionItem() ? 'mobile.perf.actionItems.edit.editActionItem' : 'mobile.perf.actionItems.edit.newActionItem')
          | translate
      "
      [subtitle]="namesParticipant() ? ('mobile.perf.checkins.edit.sharedWith' | translate: { name }) : null"
      [submitLabel]="'pellora.Save' | translate"
      [submission]="submission">
      <form [formGroup]="form" (ngSubmit)="save()">
        <pla-form-item
          [messages]="{
            pattern: 'mobile.perf.actionItems.edit.titleRequired' | translate,
            required: 'mobile.perf.actionItems.edit.titleRequired' | translate,
          }">
          <zuv-label>{{ 'mobile.perf.actionItems.edit.title' | translate }}</zuv-label>
          <zuv-input formControlName="title" autocapitalize="sentences" required [maxlength]="titleMaxLength()" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label id="action-item-assignee">{{ 'mobile.perf.actionItems.edit.assignee' | translate }}</zuv-label>
          <zuv-radio-group horizontal formControlName="assignee" aria-labelledby="action-item-assignee">
            <zuv-radio-button [value]="currentPersonId()">{{
              'mobile.perf.actionItems.edit.me' | translate
            }}</zuv-radio-button>
            <zuv-radio-button [value]="participant().id">{{ participant() | performanceFirstName }}</zuv-radio-button>
          </zuv-radio-group>
        </pla-form-item>
        <pla-form-item>
          <pla-date-input formControlName="dueDay" [label]="'mobile.perf.actionItems.edit.dueDate' | translate" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class ActionItemFormComponent implements OnInit {
  private readonly actionItemService = inject(ActionItemService);

  /**
   * The id that stands for "me". It is the assignee of a new item until the user chooses the other
   * person.
   */
  readonly currentPersonId = input.required<string>();
  readonly participant = input.required<PerformanceUser>();
  readonly actionItem = input<ActionItem>();
  /**
   * False leaves out the subtitle with the participant's name.
   */
  readonly namesParticipant = input(true);

  /** A stored title can be longer: users who change only the date needn't shorten it. */
  protected readonly titleMaxLength = computed(() =>
    Math.max(ACTION_ITEM_TITLE_MAX_LENGTH, this.actionItem()?.title.length ?? 0),
  );
  protected readonly submission = new FormSubmission();
  /**
   * The pattern asks for at least one character that isn't a space. Validators.required alone
   * would accept a title of spaces, which save would trim to nothing.
   */
  protected readonly form = new FormGroup({
    title: new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.pattern(/\S/)] }),
    assignee: new FormControl('', { nonNullable: true }),
    dueDay: new FormControl<string | null>(null),
  });

  /**
   * Inputs have no values yet in the constructor, so the form is filled here.
   */
  ngOnInit(): void {
    // Without an item, the empty object lets the defaults apply: no title, the current person and
    // no date.
    const { title = '', assignee = this.currentPersonId(), dueDate } = this.actionItem() ?? {};
    this.form.setValue({ title, assignee, dueDay: dueDayOf(dueDate) });
  }

  protected async save(): Promise<void> {
    if (!this.form.valid) return;
    // Read once, so that the comparison of the dates and the choice of the request use the same
    // item.
    const before = this.actionItem();
    const { title, assignee, dueDay } = this.form.getRawValue();
    // The subject is whichever of the two isn't the assignee, so choosing the other assignee swaps
    // them. For the date, an item due at 15:00 keeps that time if only its title changes. Another
    // day gets a new time from dueTimeOf, and a cleared day is sent as null.
    const item = {
      title: title.trim(),
      assignee,
      subject: assignee === this.currentPersonId() ? this.participant().id : this.currentPersonId(),
      // If the day hasn't changed, keep the exact time.
      dueDate: before && dueDay === dueDayOf(before.dueDate) ? before.dueDate : dueDay && dueTimeOf(dueDay),
    };
    // The lists are reloaded only when the gateway has answered a change, so a failed one leaves
    // them alone.
    await this.submission.run(() =>
      before
        ? this.actionItemService.change(before, item).pipe(tap(() => this.actionItemService.reloadLists()))
        : this.actionItemService.create(item),
    );
  }
}
