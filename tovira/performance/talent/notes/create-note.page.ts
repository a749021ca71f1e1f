/*
 * Lets a user write a note about an employee, link it to a goal or competency, choose who can see
 * it and set the progress of a linked goal. One string signal, linkValue, holds the link; the note
 * type, the linked item and its progress are derived from it. Text lives in a reactive form and
 * progress in signals, so the validator, which looks at both, has to be rerun by hand when
 * progress or link changes. Saving takes over what is typed in the progress field, checks the
 * form, sends the user to the link page if the type isn't allowed, and then dispatches the note.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  Input,
  computed,
  inject,
  linkedSignal,
  signal,
  viewChild,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, type ValidatorFn } from '@angular/forms';
import { ZuvInputContainer, ZuvSlider } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import type { IonNav } from '@ionic/angular/ion-nav';
import { Store } from '@ngrx/store';
import { MyselfDataService, isSamePersonById } from '@tovira/core/people';
import { FormSubmission, PlaForms, PlaSharedModule, escapeHtml } from '@tovira/ui';
import { BehaviorSubject } from 'rxjs';
import { NoteRightsService } from '../common/note-rights.service';
import type { LinkValue } from '../common/link-value';
import { CreateNote, CreateNoteFail, CreateNoteSuccess } from '../store/talent.actions';
import * as Select from '../store/talent.slice';
import { MAX_NOTE_LENGTH, NoteType, NoteVisibility, isGoal, type Competency, type Goal } from '../talent-api';
import { LINK_KEYS, visibilityKey } from './note-labels';
import { NoteLinkPage } from './note-link.page';

/** The form of a new note: the first page of its modal. */
@Component({
  selector: 'pla-create-note',
  imports: [PlaSharedModule, PlaForms, ZuvInputContainer, ZuvSlider],
  templateUrl: './create-note.page.html',
  styleUrl: './create-note.page.css',
})
export class CreateNotePage implements OnInit {
  private readonly store = inject(Store);
  private readonly translate = inject(TranslationService);
  private readonly rights = inject(NoteRightsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly progressField = viewChild<unknown, ElementRef<HTMLZuvInputElement>>('progressField', {
    read: ElementRef,
  });
  /**
   * Undefined until the id has arrived.
   */
  private readonly myId = toSignal(inject(MyselfDataService).getMyId());

  @Input({ required: true }) nav!: IonNav;
  @Input({ required: true }) employeeId!: string;
  @Input() translationKey?: string;
  /** What the note is linked to at first. */
  @Input() link?: LinkValue;

  private readonly types = signal<readonly NoteType[]>([]);
  private readonly linkValue = signal<LinkValue>(NoteType.General);
  /**
   * The first character of a link is the note type, so each NoteType value has to be one character
   * long.
   */
  private readonly type = computed(() => this.linkValue()[0] as NoteType);
  /**
   * Skips the type and the character after it; the rest is the id. A bare type, as for a general
   * note, leaves nothing, which becomes null.
   */
  private readonly parentId = computed(() => this.linkValue().slice(2) || null);

  protected readonly MAX_NOTE_LENGTH = MAX_NOTE_LENGTH;
  protected readonly visibilityKey = visibilityKey;
  protected readonly submission = new FormSubmission();
  /**
   * The employee id is a plain input and not a signal, so it must be set before the first read,
   * which happens in ngOnInit.
   */
  protected readonly isAboutSomeoneElse = computed(() => !isSamePersonById(this.myId(), this.employeeId));
  /** Users can't hide a note from themselves. */
  protected readonly visibilities = computed(() =>
    Object.values(NoteVisibility).filter(value => value !== NoteVisibility.RESTRICTED || this.isAboutSomeoneElse()),
  );
  /** From the page that the form was opened on, or from the list that it was chosen in. */
  protected readonly linkedItem = this.store.selectSignal((state): Goal | Competency | undefined => {
    // A general note has no parent id and so no linked item.
    const id = this.parentId();
    if (!id) return undefined;
    const [selectList, selectDetail] =
      this.type() === NoteType.Goal
        ? [Select.selectGoalList, Select.selectGoalDetail]
        : [Select.selectCompetencyList, Select.selectCompetencyDetail];
    // The detail comes first and the list is the fallback, since a goal picked on the link page
    // may have been loaded only as part of the list.
    return (
      selectDetail(this.employeeId, id)(state).value ??
      selectList(this.employeeId)(state).value.find(item => item.id === id)
    );
  });
  /** Null if the note can't set any progress. */
  protected readonly currentProgress = computed(() => {
    // A goal that can be updated but has no percentage yet starts at 0; null is kept for notes
    // without a progress control.
    const item = this.linkedItem();
    return item && this.isGoalNote(item) && item.canUpdateProgress ? (item.percentComplete ?? 0) : null;
  });
  /** What the user has set, for the goal that is linked now. */
  private readonly chosenProgress = linkedSignal<LinkValue, number | null>({
    source: this.linkValue,
    // A new link discards the figure, so progress set for one goal can't be saved for another.
    // Choosing the same link again doesn't change the signal and keeps it.
    computation: () => null,
  });
  /**
   * The user's figure wins over the goal's own, and 0 stands in if there is neither.
   */
  protected readonly progress = computed(() => this.chosenProgress() ?? this.currentProgress() ?? 0);
  /**
   * Null means that there is nothing to save. For a goal at 40, moving to 60 gives 60, and moving
   * back to 40 gives null again.
   */
  protected readonly newProgress = computed(() =>
    this.chosenProgress() === this.currentProgress() ? null : this.chosenProgress(),
  );

  /** The text may be empty if the progress has changed. */
  private readonly saysSomething: ValidatorFn = ({ value }) =>
    String(value ?? '').trim() || this.newProgress() !== null ? null : { required: true };
  /**
   * The control runs its validator as soon as it is created, so the validator and the signals it
   * reads must be declared above.
   */
  protected readonly form = new FormGroup({
    text: new FormControl('', { nonNullable: true, validators: this.saysSomething }),
  });

  readonly linkToLabel$ = toObservable(computed(() => this.translate.instant(LINK_KEYS[this.type()])));
  readonly noteVisibility$ = new BehaviorSubject<NoteVisibility | null>(null);
  readonly whoCanSeeThisLabel$ = new BehaviorSubject('');

  ngOnInit(): void {
    this.linkValue.set(this.link ?? NoteType.General);
    // Sets a visibility from the start, because save does nothing without one.
    this.setNoteVisibility(NoteVisibility.PUBLIC, this.isAboutSomeoneElse());
    this.rights
      .usableTypes(this.employeeId)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(types => this.types.set(types));
  }

  linkNote(): void {
    const linkChosen = (link: LinkValue) => {
      // Runs while the link page is still on top. The new link has to be set before the text is
      // validated again.
      this.linkValue.set(link);
      // Changing the link drops the chosen progress, so an empty text that was valid may now be
      // required. The form doesn't notice changes of signals.
      this.form.controls.text.updateValueAndValidity();
    };
    const { nav, employeeId } = this;
    // A second tap must not put a second page on the stack.
    void nav.push(
      NoteLinkPage,
      { nav, employeeId, types: this.types(), link: this.linkValue(), linkChosen },
      { skipIfBusy: true },
    );
  }

  isGoalNote(item: Goal | Competency): item is Goal {
    return isGoal(item);
  }

  onSliderChange({ detail }: CustomEvent<{ value: unknown }>): void {
    this.setProgress(Number(detail.value));
  }

  /**
   * Takes over what was typed. An untouched field must return early: a goal at 62.5 would
   * otherwise be rounded to 63 and count as changed. Typing 150 gives 100, and text that isn't a
   * number leaves the progress as it was and is replaced in the field.
   */
  onProgressDisplayChanged(): void {
    const field = this.progressField()?.nativeElement;
    // The goal's own progress may have decimals, or exceed 100 %.
    if (!field || String(field.value) === String(this.progress())) return;
    this.setProgress(parseFloat(String(field.value)));
    // Needed if `progress` hasn't changed: the binding then doesn't reset the field.
    field.value = String(this.progress());
  }

  setNoteVisibility(name: string, isAboutSomeoneElse: boolean): void {
    // A name that isn't a known visibility becomes null, which clears the label and keeps save
    // from sending.
    const visibility = Object.values(NoteVisibility).find(value => value === name) ?? null;
    this.noteVisibility$.next(visibility);
    this.whoCanSeeThisLabel$.next(
      visibility ? this.translate.instant(visibilityKey(visibility, isAboutSomeoneElse)) : '',
    );
  }

  protected save(): void {
    // On an iPhone a tap on a button leaves the focus in the field.
    this.onProgressDisplayChanged();
    // Read after the progress field has been taken over, since a changed progress can make a note
    // with empty text valid.
    const visibility = this.noteVisibility$.value;
    if (this.form.invalid || !visibility) return;
    // Users who can't write general notes must choose a link first.
    if (!this.types().includes(this.type())) return this.linkNote();
    // The text is escaped before line breaks become tags; the other way round, those tags would be
    // escaped too. Progress is null unless the user changed it.
    const note = {
      employeeId: this.employeeId,
      type: this.type(),
      parentId: this.parentId(),
      content: escapeHtml(this.form.controls.text.value.trim()).replace(/\r?\n/g, '<br>'),
      visibility,
      percentComplete: this.newProgress(),
    };
    // Undefined for a general note, which has no linked item.
    this.submission.about = this.linkedItem()?.title;
    void this.submission.send(CreateNote({ note }), CreateNoteSuccess, CreateNoteFail);
  }

  private setProgress(value: number): void {
    if (Number.isNaN(value)) return;
    // Keeps whole numbers from 0 to 100: 104.6 is rounded to 105 and cut to 100, and -3 becomes 0.
    const progress = Math.min(Math.max(Math.round(value), 0), 100);
    // Has to be compared before the new value is set, because progress would equal it afterwards
    // and the form would never become dirty.
    if (progress !== this.progress()) this.form.markAsDirty();
    this.chosenProgress.set(progress);
    // Reruns the text's validator, which depends on the progress.
    this.form.controls.text.updateValueAndValidity();
  }
}
