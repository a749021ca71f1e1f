/*
 * Renders one topic of a meeting as a labelled group with a title and notes, bound directly to the
 * form group that the parent passes in, so the parent's form holds the text as it is typed. The
 * component keeps no state of its own: the index, which starts at 0, only becomes the number in
 * the headings, so index 2 reads as topic 3.
 */
import { Component, input, output } from '@angular/core';
import type { FormControl, FormGroup } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';

/**
 * The template refers to both keys by name through formControlName, which the compiler does not
 * check, so a renamed key must be changed there too.
 */
export type TopicFormGroup = FormGroup<{ title: FormControl<string>; notes: FormControl<string> }>;

/**
 * The controls have their own validators, because a stored text may be too long. So "maxlength" is only an attribute: as a
 * property, it would add Angular's validator.
 */
@Component({
  selector: 'pla-performance-checkin-topic-edit-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let number = topicIndex() + 1;
    @let heading = 'mobile.perf.checkins.edit.topicNumber' | translate: { number };
    <div role="group" [attr.aria-label]="heading" [formGroup]="topicFormGroup()">
      <div class="top">
        <h2>{{ heading }}</h2>
        @if (topicCount() > 1) {
          <zuv-button
            emphasis="low"
            iconOnly
            [attr.aria-label]="'mobile.perf.checkins.edit.removeTopic' | translate: { number }"
            (zuvMenuTrigger)="removed.emit()">
            <zuv-icon slot="icon-only" name="trash" />
          </zuv-button>
        }
      </div>
      <pla-form-item>
        <zuv-label>{{ 'mobile.perf.checkins.edit.topic' | translate }}</zuv-label>
        <zuv-input formControlName="title" autocapitalize="sentences" [attr.maxlength]="titleMaxLength()" />
      </pla-form-item>
      <pla-form-item>
        <zuv-label>{{ 'pellora.Notes' | translate }}</zuv-label>
        <zuv-textarea formControlName="notes" [attr.maxlength]="notesMaxLength()" />
      </pla-form-item>
    </div>
  `,
  styles: `
    .top {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: var(--zuv_sys_size_touch);
    }

    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
  `,
})
export class CheckinTopicEditFormComponent {
  readonly topicFormGroup = input.required<TopicFormGroup>();
  /** From 0. */
  readonly topicIndex = input.required<number>();
  /**
   * With a count of 1 the remove button is not rendered, so the last topic cannot be removed from
   * here.
   */
  readonly topicCount = input.required<number>();
  readonly titleMaxLength = input.required<number>();
  readonly notesMaxLength = input.required<number>();
  /**
   * Carries no index, so the parent must know from its own binding which topic to take out of its
   * form.
   */
  readonly removed = output();
}
