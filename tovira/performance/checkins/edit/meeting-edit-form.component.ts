import { Component, computed, effect, inject, input, output, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvBanner } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { timeToRetry } from '@frame/http';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms, PlaSharedModule, type FormSubmission } from '@tovira/ui';
import { auditTime, defer, repeat } from 'rxjs';
import type { PerformanceUser } from '../../core';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import {
  CHECKIN_TITLE_MAX_LENGTH,
  CHECKIN_TOPIC_NOTES_MAX_LENGTH,
  CHECKIN_TOPIC_TITLE_MAX_LENGTH,
  type Checkin,
  type CheckinInput,
  type CheckinTopic,
  type CheckinValues,
} from '../checkins-api';
import { CheckinTopicEditFormComponent, type TopicFormGroup } from './topic-edit-form.component';

/** How often the meeting is saved while the user types, in ms. */
const AUTOSAVE_INTERVAL = 2000;
const MEETING_LENGTH = 30 * 60 * 1000;

const REMOVE_TOPIC = {
  header: 'mobile.perf.checkins.edit.removeTopic.header',
  message: 'mobile.perf.checkins.edit.removeTopic.message',
  cancel: 'mobile.form.discard.keepEditing',
  confirm: 'pellora.Delete',
};

/** A copy has no id and no version until it is saved. */
export type EditedMeeting = Partial<Omit<Checkin, 'id' | 'createdAt' | 'updatedAt'>> & {
  id?: string | null;
  createdAt?: string | null;
  updatedAt?: string | null;
};

export interface SaveRequest {
  checkin: CheckinInput;
  autosave: boolean;
}

/** A stored text may be longer than the form allows. It can stay, but not grow. */
const limitFor = (text: string | null | undefined, maxLength: number) =>
  Validators.maxLength(Math.max(maxLength, text?.length ?? 0));

const textControl = (text: string | null | undefined, maxLength: number) =>
  new FormControl(text ?? '', { nonNullable: true, validators: limitFor(text, maxLength) });

const topicGroup = ({ title, notes }: CheckinTopic = {}): TopicFormGroup =>
  new FormGroup({
    title: textControl(title, CHECKIN_TOPIC_TITLE_MAX_LENGTH),
    notes: textControl(notes, CHECKIN_TOPIC_NOTES_MAX_LENGTH),
  });

@Component({
  selector: 'pla-checkin-meeting-edit-form',
  imports: [
    CheckinTopicEditFormComponent,
    PerformanceFirstNamePipe,
    PerformanceFullNamePipe,
    PlaForms,
    PlaSharedModule,
    ZuvBanner,
  ],
  host: { class: 'ion-page' },
  templateUrl: './meeting-edit-form.component.html',
  styles: `
    zuv-banner p {
      margin: 0;
    }

    .failure,
    .sharing {
      display: block;
      margin-bottom: var(--zuv_ref_spacing_16);
    }

    /* In view also while the user types far below. */
    .failure {
      position: sticky;
      top: 0;
      z-index: 3;
    }
  `,
})
export class CheckinMeetingEditFormComponent implements OnInit {
  private readonly dialogs = inject(DialogService);

  readonly currentPersonId = input.required<string>();
  readonly participant = input.required<PerformanceUser>();
  /** Fills the fields once. It changes with every save, while the user goes on typing. */
  readonly meeting = input<EditedMeeting | null>();
  readonly saveError = input(false);
  readonly manualSaveInProgress = input(false);
  readonly submission = input.required<FormSubmission>();
  readonly submit = output<SaveRequest>();
  readonly cancel = output();
  readonly reload = output();

  protected readonly limits = {
    title: CHECKIN_TITLE_MAX_LENGTH,
    topicTitle: CHECKIN_TOPIC_TITLE_MAX_LENGTH,
    topicNotes: CHECKIN_TOPIC_NOTES_MAX_LENGTH,
  };
  protected readonly form = new FormGroup({
    title: textControl('', CHECKIN_TITLE_MAX_LENGTH),
    topics: new FormArray<TopicFormGroup>([]),
  });
  protected readonly topics = signal<TopicFormGroup[]>([]);
  protected readonly disableSubmit = computed(() => this.manualSaveInProgress());

  private readonly openedAt = Date.now();
  /** The content that was last handed over for saving, or loaded. */
  private submitted = '';

  constructor() {
    this.form.valueChanges.pipe(auditTime(AUTOSAVE_INTERVAL), takeUntilDestroyed()).subscribe(() => {
      if (this.isChanged()) this.autosave();
    });
    const page = inject(pageWindow);
    effect(onCleanup => {
      if (!this.saveError()) return;
      let failures = 0;
      const retries = defer(() => timeToRetry(page, failures++)).pipe(repeat());
      const retrying = retries.subscribe(() => this.submission().busy() || this.autosave());
      onCleanup(() => retrying.unsubscribe());
    });
  }

  ngOnInit(): void {
    this.fill(this.meeting());
  }

  /** Replaces all that has been typed. */
  fill(meeting: EditedMeeting | null | undefined): void {
    const { title, topics } = this.form.controls;
    title.setValidators(limitFor(meeting?.title, CHECKIN_TITLE_MAX_LENGTH));
    title.reset(meeting?.title ?? '');
    topics.clear();
    for (const topic of meeting?.topics?.length ? meeting.topics : [{}]) this.addTopic(topic);
    this.submitted = JSON.stringify(this.content());
  }

  hasUnsavedChanges(): boolean {
    return this.saveError() || this.isChanged();
  }

  autosave(): void {
    if (this.form.valid) this.send(true);
  }

  protected save(): void {
    if (this.form.valid) this.send(false);
  }

  /** The meeting is saved automatically, so closing saves the last changes, too. */
  protected async close(): Promise<void> {
    const submission = this.submission();
    if (submission.busy()) {
      if (await submission.mayLeave()) await submission.close();
    } else if (this.hasUnsavedChanges()) this.send(false);
    else this.cancel.emit();
  }

  protected addTopic(topic?: CheckinTopic): void {
    this.form.controls.topics.push(topicGroup(topic));
    this.topics.set([...this.form.controls.topics.controls]);
  }

  protected async removeTopic(topic: TopicFormGroup): Promise<void> {
    if (topic.value.notes?.trim() && !(await this.dialogs.confirm(REMOVE_TOPIC))) return;
    const { topics } = this.form.controls;
    if (topics.controls.includes(topic)) topics.removeAt(topics.controls.indexOf(topic));
    this.topics.set([...topics.controls]);
  }

  private isChanged(): boolean {
    return JSON.stringify(this.content()) !== this.submitted;
  }

  private content(): Omit<CheckinValues, 'participants' | 'schedule'> {
    const { title, topics } = this.form.getRawValue();
    return { title, topics: topics.filter(topic => topic.title?.trim() || topic.notes?.trim()) };
  }

  private send(autosave: boolean): void {
    const meeting = this.meeting();
    const content = this.content();
    this.submitted = JSON.stringify(content);
    const participants = meeting?.participants ?? [this.currentPersonId(), this.participant().id];
    // A copy gets today's date, like any new meeting.
    const stored = meeting?.id ? meeting.schedule : null;
    const startAt = stored?.startAt ?? new Date(this.openedAt).toISOString();
    const endAt = stored?.startAt ? stored.endAt : new Date(this.openedAt + MEETING_LENGTH).toISOString();
    const origin = meeting?.id
      ? { id: meeting.id, updatedAtOrBefore: meeting.updatedAt ?? undefined }
      : { templateId: meeting?.templateId ?? undefined };
    this.submit.emit({ checkin: { ...content, participants, schedule: { startAt, endAt }, ...origin }, autosave });
  }
}
