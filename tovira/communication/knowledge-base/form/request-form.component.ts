/*
 * Builds a form from a loaded definition, keeps it in step with the answers, and sends it as a new
 * request, a draft or a change to a submitted request. Once the definition and its dataset levels
 * have arrived, an effect calls `buildForm`. After that, a changed value runs `followAnswers`,
 * which copies the controls' values into a signal; visibility, open levels and answers derive from
 * that copy. `submitRequest` collects the answers through `buildRequest` and picks the write by
 * `draftId` and `requestId`. Attachments aren't controls: they live in separate lists of existing
 * and uploaded files.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  DestroyRef,
  Input,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormRecord, type FormControl } from '@angular/forms';
import { ZuvAssistiveMessage } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  FormComponent,
  PlaForms,
  PlaSharedModule,
  SanitizeHtmlPipe,
  SelectorActionRole,
  SelectorMode,
  type AppBarAction,
  type HeldOption,
  type OptionSelectorConfiguration,
} from '@tovira/ui';
import { of, type Observable } from 'rxjs';
import { HrsdTextsService } from '../hrsd-texts.service';
import {
  FieldType,
  attachmentsOf,
  isFieldVisible,
  type Attachment,
  type DatasetLevel,
  type DatasetValue,
  type FormField,
  type RequestBody,
  type RequestForm,
} from '../knowledge-base-api';
import { datasetText } from '../requests/answer-text';
import * as Hrsd from '../store/knowledge-base.actions';
import type { LoadableRecord } from '../store/knowledge-base.slice';
import { DatasetLevels } from './dataset-levels';
import { HrsdFileAttachmentComponent } from './file-attachment.component';
import { FormAttachments } from './form-attachments';
import { HelpSubmission, RequestFormEvent } from './help-submission';
import {
  answersOf,
  controlsOf,
  datasetKey,
  datasetOption,
  isAnswer,
  isChoice,
  levelKey,
  optionsOf,
  prepareRquestForPatch,
  saveInitialFormData,
  takesSeveral,
} from './request-form-helper';

const CANCEL = { label: { translationKey: 'mobile.common.cancel' }, role: SelectorActionRole.Cancel };
const NONE = { value: null, label: { translationKey: 'pellora.None' } };
const SELECT = { label: { translationKey: 'pellora.Select' }, isPrimary: true };

/** A form that HR has designed, for a new request, a draft, or a submitted request that the user edits. */
@Component({
  selector: 'hrsd-request-form',
  imports: [
    HrsdFileAttachmentComponent,
    NgTemplateOutlet,
    PlaForms,
    PlaSharedModule,
    SanitizeHtmlPipe,
    ZuvAssistiveMessage,
  ],
  templateUrl: './request-form.component.html',
  styles: `
    h2 {
      margin: 0 0 var(--zuv_ref_spacing_08);
      font-size: 1rem;
    }

    .description {
      margin-bottom: var(--zuv_ref_spacing_08);
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
  `,
})
export class HrsdRequestFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(HrsdTextsService);
  private readonly frame = viewChild.required(FormComponent);

  @Input() formDetails$!: Observable<LoadableRecord<RequestForm>>;
  @Input() reload!: () => void;
  /** Set when a draft is resumed. */
  @Input() draftId?: string;
  /** Set when a submitted request is edited. */
  @Input() requestId?: string;
  /** Set for a category's default form. */
  @Input() categorySlug?: string;
  /** The files that the draft or the request already has. */
  @Input() files$: Observable<readonly Attachment[] | undefined> = of(undefined);

  protected readonly FieldType = FieldType;
  protected readonly helper = { datasetText, isChoice, levelKey, takesSeveral };
  /** For questions that ask for a file. Attachments can be larger: see `HrsdFileAttachmentComponent`. */
  protected readonly maxSizeInMB = 2;
  protected readonly submission = new HelpSubmission();
  /**
   * Starts empty and gets its controls in `buildForm`. It has to stand above `uploads`, which
   * takes it while the fields are initialised.
   */
  protected readonly form = new FormRecord<FormControl>({});
  protected readonly uploads = new FormAttachments(this.form);

  /** In the header. */
  protected draftActions: AppBarAction[] = [];

  private readonly hasLoadFailed = signal(false);
  /** Set only once: a later response must not replace what the user has typed. */
  protected readonly details = signal<RequestForm | null>(null);
  protected readonly title = computed(() => {
    const details = this.details();
    return details && this.texts.getFormName(details);
  });
  private readonly fields = computed(() => this.details()?.form_definition.fields ?? []);
  private readonly datasets = new DatasetLevels(this.fields);
  protected readonly isReady = signal(false);
  protected readonly questions = {
    value: this.isReady,
    error: () => this.hasLoadFailed() || this.datasets.haveFailed(),
    // If the questions are there, it was a dataset that failed, so only the levels are loaded
    // again. Otherwise the parent has to load the whole form.
    reload: () => {
      this.hasLoadFailed.set(false);
      if (this.details()) this.datasets.load();
      else this.reload();
    },
  };
  protected readonly wasSubmitted = signal(false);

  /**
   * A copy of the controls' values, disabled ones included, because computed signals can't follow
   * a form control. `followAnswers` keeps it up to date.
   */
  private readonly values = signal<Record<string, unknown>>({});
  /** The controls' values when the form opened, by their keys. */
  private loadedValues: Record<string, unknown> = {};
  private readonly loadedAnswers = computed(() => saveInitialFormData(this.fields()));
  /**
   * Filled once in `buildForm`. `buildRequest` uses it to tell a question that the user never saw
   * from one that was hidden by a later answer.
   */
  private readonly hiddenAtFirst = new Set<FormField>();
  protected readonly visibleFields = computed(() => {
    const definition = this.details()?.form_definition ?? {};
    const answers = (slug: string) =>
      this.fields().flatMap(field => (field.slug === slug ? this.answersOf(field) : []));
    return this.fields().filter(({ slug }) => isFieldVisible(slug, definition, answers));
  });
  /**
   * Keyed by the field object itself. Being computed, it gives the template the same configuration
   * until the fields change. Only optional questions get the choice that takes an answer back.
   */
  protected readonly singleConfigs = computed(
    () =>
      new Map(
        this.fields().map(field => [
          field,
          { mode: SelectorMode.SINGLE_SELECT, options: [...(field.required ? [] : [NONE]), ...optionsOf(field)] },
        ]),
      ),
  );

  private readonly existingFileAttachments = signal<readonly Attachment[]>([]);
  /**
   * Existing files that the user has removed. They wait here until the form is sent, so leaving
   * the form without sending it deletes nothing.
   */
  private deletedFileAttachments: Attachment[] = [];
  protected readonly attachments = computed(() => [...this.existingFileAttachments(), ...this.uploads.uploadedFiles()]);

  constructor() {
    // `isReady` keeps this from building the form twice. Without `untracked`, the signals that
    // `buildForm` reads and sets would also trigger the effect. A form without datasets counts as
    // loaded at once.
    effect(() => {
      if (this.details() && this.datasets.areLoaded() && !this.isReady()) untracked(() => this.buildForm());
    });
    // The answer to `lookBelow` arrives after the choice was handled. The level below must then be
    // disabled, or a required one with nothing to choose from would keep the form invalid.
    effect(() => {
      if (this.datasets.lastIds().length) untracked(() => this.followAnswers());
    });
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.followAnswers());
  }

  ngOnInit(): void {
    this.draftActions = this.getDraftActions();
    this.files$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(files => {
      this.existingFileAttachments.set(files ?? []);
    });
    this.formDetails$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(({ value, error, loading }) => {
      // While the form loads again, the store still has the questions of the last time.
      if (this.details() || loading) return;
      // A response that is no longer loading but brings neither an error nor a value counts as
      // failed too. `details` then stays null, so a later response is still accepted.
      this.hasLoadFailed.set(!!error || !value);
      this.details.set(error ? null : value);
      // Has to follow `details.set`, because the ids of the datasets come from the fields in it.
      this.datasets.load();
    });
  }

  private getDraftActions(): AppBarAction[] {
    const { draftId, requestId } = this;
    const save = (translationKey: string) => ({
      label: { translationKey },
      icon: 'save',
      handler: () => this.submitRequest(true),
    });
    // A request that was already submitted can't become a draft again, so editing one offers no
    // draft actions.
    if (requestId) return [];
    if (!draftId) return [save('hrsd.saveAsDraft')];
    const remove = () => this.deleteDraft(draftId);
    return [
      save('hrsd.updateDraft'),
      { label: { translationKey: 'hrsd.deleteDraft' }, icon: 'trash', handler: remove },
    ];
  }

  /**
   * Sends the form. A draft may be incomplete, so for it errors aren't shown and an invalid form
   * doesn't stop it; a running upload stops both.
   */
  async submitRequest(asDraft = false): Promise<void> {
    if (!asDraft) {
      this.wasSubmitted.set(true);
      this.frame().showErrors();
    }
    // `areComplete` comes first because it also switches the upload banner on or off, which should
    // happen even if the form is invalid.
    if (!this.uploads.areComplete() || (!asDraft && this.form.invalid)) return;
    const { draftId, requestId, submission } = this;
    // Only submitting a draft lists its existing files along with the new ones. Saving a draft, a
    // new request and a change to a request list just the files uploaded here.
    const request = this.buildRequest(asDraft || !draftId ? this.uploads.uploadedFiles() : this.attachments());
    // `splice(0)` empties the list while handing it over, so that sending again after a failure
    // doesn't dispatch the same deletions twice.
    for (const file of this.deletedFileAttachments.splice(0)) {
      if (draftId) this.store.dispatch(Hrsd.DeleteDraftAttachment({ file, draftId }));
    }
    if (asDraft) {
      submission.track(draftId ? RequestFormEvent.UpdateDraft : RequestFormEvent.SaveDraft);
      await submission.write(
        draftId ? Hrsd.UpdateDraft({ draftId, draft: request, shown: this.details()! }) : Hrsd.CreateDraft({ request }),
      );
    } else if (requestId) {
      // An untouched field takes its values from `loadedAnswers` itself, so it compares equal and
      // drops out. A field that had an answer and is now hidden differs, and is sent with an empty
      // list.
      const changes = prepareRquestForPatch(request, this.loadedAnswers());
      await submission.write(Hrsd.PatchRequest({ request: changes, id: requestId }));
    } else {
      await submission.submit({ ...request, draft_id: draftId }, this.details()!);
    }
  }

  getMultipleAnswerConfig(field: FormField): OptionSelectorConfiguration {
    const control = this.form.controls[field.slug];
    const options = optionsOf(field);
    // The selector returns bare values, while the control holds whole options with their labels,
    // so each value is looked up again. No choice becomes null, as in an unanswered question when
    // the form opens; an empty array would count as a change.
    const handler = (chosen: unknown[]) => {
      const held = chosen.flatMap(value => options.filter(option => isAnswer(value, option)));
      this.frame().setValue(control, held.length ? held : null);
    };
    return {
      mode: SelectorMode.MULTI_SELECT,
      title: { value: field.label },
      selectedValues: ((control.value ?? []) as HeldOption[]).map(({ value }) => value),
      options,
      actions: [CANCEL, { ...SELECT, handler }],
    };
  }

  handleFileSelected(file: File, field: FormField): void {
    this.uploads.uploadTo(field.slug, file, ({ id, filename }) => {
      // A question for a single file replaces what it holds: with A held, uploading B leaves B
      // alone. With `multiple` the result is A and B.
      const held = field.multiple ? this.filesOf(field) : [];
      this.setFiles(field, [...held, { id, name: filename }]);
    });
  }

  protected removeFile(file: Attachment, field: FormField): void {
    // An upload that is still running would otherwise put its file into the field after the
    // removal.
    this.uploads.cancel(field.slug);
    // Compared by identity. In a single-file question that was loaded with A and now holds new
    // file B, removing B leaves nothing, so A returns. Removing A itself leaves the question
    // empty.
    const left = this.filesOf(field).filter(other => other !== file);
    // Removing a new file brings back the one that it would have replaced.
    this.setFiles(field, left.length || !this.newFilesOf(field).includes(file) ? left : this.loadedFilesOf(field));
  }

  protected removeNewFiles(field: FormField): void {
    this.uploads.cancel(field.slug);
    this.setFiles(field, this.loadedFilesOf(field));
  }

  private async deleteDraft(draftId: string): Promise<void> {
    if (!(await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', confirm: 'pellora.Delete' }))) return;
    this.submission.track(RequestFormEvent.DeleteDraft);
    await this.submission.write(Hrsd.DeleteDraft({ draftId }));
  }

  /** A level has nothing to choose from before the one above it has an answer, or if that is the last of its branch. */
  protected openLevelsOf(field: FormField): DatasetLevel[] {
    const levels = this.datasets.of(field);
    return levels.filter((_, index) => {
      // For the first level this is the index 0, which the next line takes as always open.
      // Otherwise it is the option held one level up: with country, region and city, choosing only
      // a country opens region but not city.
      const above = index && (this.values()[levelKey(field, levels[index - 1])] as HeldOption | null);
      return above === 0 || (above && !this.datasets.isLast(above.value as DatasetValue));
    });
  }

  protected filesOf({ slug }: FormField): readonly Attachment[] {
    return (this.values()[slug] as Attachment[] | null) ?? [];
  }

  /** Files that the user has just chosen, so that HR doesn't have them yet. */
  protected newFilesOf(field: FormField): readonly Attachment[] {
    // By identity too: a copy of a loaded file would count as new.
    return this.filesOf(field).filter(file => !this.loadedFilesOf(field).includes(file));
  }

  private loadedFilesOf({ slug }: FormField): readonly Attachment[] {
    return (this.loadedValues[slug] as Attachment[] | null) ?? [];
  }

  private setFiles({ slug }: FormField, files: readonly Attachment[]): void {
    // Null rather than an empty list, so that a question without files looks as it did when it was
    // loaded without any.
    this.frame().setValue(this.form.controls[slug], files.length ? files : null);
  }

  /** Files that HR has already received stay with the request. */
  protected get allowFileDeletion(): boolean {
    return !!this.draftId || !this.existingFileAttachments().length;
  }

  protected removeAttachment(file: Attachment): void {
    // A file uploaded in this form is only in the store's list, so it is removed there at once.
    if (!this.existingFileAttachments().includes(file)) return this.uploads.remove(file);
    // Existing files aren't held by a control, so the form wouldn't notice the change by itself.
    this.form.markAsDirty();
    this.existingFileAttachments.update(files => files.filter(other => other !== file));
    this.deletedFileAttachments.push(file);
  }

  /**
   * Returns a function, so that the configuration is built from the control's value at the time of
   * the call, not when the template is drawn.
   */
  protected readonly multipleAnswerConfigFn = (field: FormField) => () => this.getMultipleAnswerConfig(field);

  /** Called whenever a level's select opens: loads the values that belong to the choice one level up. */
  protected readonly datasetConfigFn = (field: FormField, index: number) => (): OptionSelectorConfiguration => {
    const levels = this.datasets.of(field);
    // Has one entry per answered level from the top, so its positions match those of `levels`. For
    // the second level, `chosen[0]` is the parent whose values are loaded; the first level has no
    // parent and loads the top values.
    const chosen = this.answersOf(field) as DatasetValue[];
    // Asks again if the request after the choice above failed: there may be nothing to choose here.
    if (index) this.lookBelow(field);
    const handler = ([{ value }]: { value: DatasetValue }[]) => {
      // Choosing the same value again must not clear the levels below it.
      if (chosen[index] && datasetKey(value) === datasetKey(chosen[index])) return;
      // Lower levels are cleared before the new choice is set, so that an old city is at no point
      // paired with a new country.
      for (const below of levels.slice(index + 1)) this.form.controls[levelKey(field, below)].reset();
      // A value without a name takes the answer back, so the control gets null instead of an
      // option.
      const choice = value.name ? datasetOption(value) : null;
      this.frame().setValue(this.form.controls[levelKey(field, levels[index])], choice);
      // Has to come after the change, because it asks about the last value in the current answers.
      this.lookBelow(field);
    };
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { value: levels[index].name },
      selectedValues: chosen[index] && datasetKey(chosen[index]),
      valueComparator: datasetKey,
      optionsSource: this.datasets.loadValues(field, chosen[index - 1]),
      actions: [CANCEL, { ...SELECT, handler }],
    };
  };

  private buildForm(): void {
    for (const [key, control] of this.fields().flatMap(field => controlsOf(field, this.datasets.of(field)))) {
      // Without an event, because `followAnswers` would run after the first control and fail on
      // fields whose controls don't exist yet.
      this.form.addControl(key, control, { emitEvent: false });
    }
    // Stored before `followAnswers`, since `answersOf` compares with it. Otherwise loaded answers
    // would seem changed and be rebuilt from the controls.
    this.loadedValues = this.form.getRawValue();
    this.followAnswers();
    for (const field of this.fields()) {
      if (!this.visibleFields().includes(field)) this.hiddenAtFirst.add(field);
      // A loaded answer may already end its branch, in which case the level below has to close
      // without any choice by the user.
      if (field.type_id === FieldType.DATASET_DROPDOWN) this.lookBelow(field);
    }
    // Last, when all controls exist and the fields hidden at first are known.
    this.isReady.set(true);
  }

  private lookBelow(field: FormField): void {
    const chosen = this.answersOf(field) as DatasetValue[];
    // Asks only if a level is left below the last answer. With three levels, one or two answers
    // lead to a question; none or three don't.
    if (chosen.length && chosen.length < this.datasets.of(field).length) this.datasets.lookBelow(field, chosen.at(-1)!);
  }

  /** Disables hidden fields, so that they can't make the form invalid, and levels whose upper level is still empty. */
  private followAnswers(): void {
    // First, because the visible fields and open levels below derive from it. Raw values include
    // disabled controls, so a question that is hidden and shown again still has its answer.
    this.values.set(this.form.getRawValue());
    for (const field of this.fields()) {
      const isDataset = field.type_id === FieldType.DATASET_DROPDOWN;
      const open = isDataset ? this.openLevelsOf(field).map(level => levelKey(field, level)) : [field.slug];
      for (const key of this.keysOf(field)) {
        const control = this.form.controls[key];
        const isOpen = this.visibleFields().includes(field) && open.includes(key);
        // Without an event, because enabling or disabling would otherwise call this method again
        // through `valueChanges`.
        if (isOpen !== control.enabled) control[isOpen ? 'enable' : 'disable']({ emitEvent: false });
      }
    }
  }

  private keysOf(field: FormField): string[] {
    if (field.type_id !== FieldType.DATASET_DROPDOWN) return [field.slug];
    return this.datasets.of(field).map(level => levelKey(field, level));
  }

  /**
   * A field that the user hasn't changed keeps its loaded answers, because its controls may not be able to hold them: texts
   * that aren't numbers, or the values of a dataset that no longer exists.
   */
  private answersOf(field: FormField): unknown[] {
    // Compares as text, where a missing value and null both give `[null]`. A removed dataset has
    // no levels and so no keys: both sides are `[]`, and its loaded answers are kept.
    const [now, before] = [this.values(), this.loadedValues].map(values =>
      JSON.stringify(this.keysOf(field).map(key => values[key])),
    );
    return now === before ? this.loadedAnswersOf(field) : answersOf(field, this.datasets.of(field), this.values());
  }

  private loadedAnswersOf({ slug }: FormField): unknown[] {
    return this.loadedAnswers().find(field => field.slug === slug)?.values ?? [];
  }

  private buildRequest(files: readonly Attachment[]): RequestBody {
    // The answer to a question that was hidden from the start is HR's own.
    const whenHidden = (field: FormField) => (this.hiddenAtFirst.has(field) ? this.loadedAnswersOf(field) : []);
    // Lists every field, even those without an answer. One that was visible at first and is hidden
    // now gets an empty list, which withdraws its earlier answer.
    return {
      form_id: this.details()!.id,
      category_slug: this.categorySlug,
      form_data: this.fields().map(field => ({
        field_id: field.slug,
        values: this.visibleFields().includes(field) ? this.answersOf(field) : whenHidden(field),
      })),
      ...attachmentsOf(files),
    };
  }
}
