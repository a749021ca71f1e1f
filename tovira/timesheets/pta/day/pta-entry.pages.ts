/*
 * Shows one clock, elapsed time or work detail of a work day and lets the user edit or delete it.
 * The base class finds the day through WorkDayPage, while each page looks its entry up in that day
 * by what the query holds, so a reloaded day updates the page by itself. One view object carries
 * the entry, loading state, actions and refusal to the frame. A deletion hides the entry first,
 * waits for the server and the updated day, and then either leaves the page or shows the entry
 * again.
 */
import { Component, Directive, computed, inject, signal, type Signal } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import type { Action } from '@ngrx/store';
import { PageLoads } from '@tovira/time';
import {
  DeletePtaEntry,
  PtaCommonModule,
  ptaFieldElement,
  PtaTimesheetElement,
  PtaTimesheetWriteFail,
  PtaTimesheetWriteSuccess,
  SavePtaClocks,
  workDayOf,
  type PtaClockEntry,
  type PtaDetail,
  type PtaDetailType,
  type PtaElapsedTime,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { PlaSharedModule, deleteAction, editAction, titleLine } from '@tovira/ui';
import { CODE_FIELDS } from '../code-fields';
import { PtaClockFormComponent } from '../forms/pta-clock-form.component';
import { PtaElapsedTimeFormComponent } from '../forms/pta-elapsed-time-form.component';
import { PtaTimesheetDetailFormPage } from '../forms/pta-timesheet-detail-form.page';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import { clockKey } from '../day-changes.service';
import { PtaEntryFrameComponent } from './pta-entry-frame.component';
import { PtaTimesheetsMinutesPipe, PtaTimesheetsRatePipe } from '../pta-timesheets.pipes';
import { WorkDayPage } from './work-day-page';

/** One entry of a work day, which can be changed or deleted from here. */
@Directive()
abstract class EntryPage<Entry extends object> extends WorkDayPage {
  private readonly dialogs = inject(DialogService);
  /**
   * Turns false once the user has confirmed a deletion, and true again only if the page isn't left
   * afterwards.
   */
  private readonly notDeleting = signal(true);
  private readonly submission = injectTimesheetSubmission('pta.timesheets.save_failed');

  /**
   * Undefined until the day has loaded, and again when no entry of the day matches the query.
   */
  protected abstract readonly entry: Signal<Entry | undefined>;
  protected abstract readonly entryType: Signal<Parameters<typeof ptaFieldElement>[0]>;
  protected readonly codeFields = CODE_FIELDS;
  /**
   * The template and the actions use this one, so both lose the entry during a deletion. The
   * deletion itself checks the plain entry to learn whether it is really gone.
   */
  protected readonly shownEntry = computed(() => (this.notDeleting() ? this.entry() : undefined));

  /**
   * Empty without an entry, on a read-only day and for an entry without the id that it needs.
   * Beyond that, edit and delete each depend on their own permission.
   */
  private readonly appBarActions = computed(() => {
    const entry = this.shownEntry();
    if (!entry || this.workSummary()?.readOnly || !this.hasId(entry)) return [];
    // The entry is read again after the wait for pending changes. If one of those has removed it,
    // no form opens.
    const edit = editAction(() => this.openForDay(day => this.entry() && this.edit(day, this.entry()!), 'edit'));
    return [
      ...(this.rights.mayAct(PtaTimesheetElement.entryEdit)
        ? [{ ...edit, isBusy: this.waitingAction() === 'edit' }]
        : []),
      ...(this.rights.mayAct(PtaTimesheetElement.entryDelete) ? [deleteAction(() => this.delete())] : []),
    ];
  });

  /**
   * A running deletion counts as loading, so the hidden entry isn't reported as missing. An error
   * ends that: with a deletion running and an error set, loading is just what the timesheet's own
   * state says, and the error can appear.
   */
  protected readonly view = computed(() => ({
    entry: this.shownEntry(),
    loading: this.shown.state().loading || !(this.notDeleting() || this.shown.state().error),
    error: this.shown.state().error,
    subtitle: [this.shown.employeeName(), this.workDay() && this.dates.transform(this.workDay(), 'materialDate')],
    defaultHref: `/pta-timesheet-day?${new URLSearchParams(this.dayQuery())}`,
    actions: this.appBarActions(),
    refusal: this.submission.refusal(),
  }));

  /** Without an id, the server couldn't tell which entry to change. */
  protected hasId(_entry: Entry): boolean {
    return true;
  }

  /**
   * Gets the day and the entry as they are after openForDay has waited, not as they were at the
   * click.
   */
  protected abstract edit(day: PtaWorkSummary, entry: Entry): unknown;
  /**
   * Only builds the action. Sending it is left to the delete method, after the user has confirmed.
   */
  protected abstract deletion(day: PtaWorkSummary, entry: Entry): Action;

  /**
   * The permission depends on the kind of entry as well as the field, so the same code can be
   * visible on a work detail and hidden on a premium.
   */
  protected shows(field: string): boolean {
    return this.rights.maySee(ptaFieldElement(this.entryType(), field));
  }

  /** Whose day a deletion changes. */
  protected changed(day: PtaWorkSummary) {
    // The assertion on the parameters relies on a loaded day: the delete method returns early
    // without one and is the only way here.
    return { empName: this.shown.params()!.empName, day: workDayOf(day) };
  }

  private async delete(): Promise<void> {
    // Day and entry are read together before anything is awaited, so the entry is an object out of
    // this very day. The clock page's deletion depends on that.
    const [day, entry, about] = [this.workSummary(), this.entry(), titleLine(this.view().subtitle)];
    if (!day || !entry) return;
    // Built before the question is asked, so it describes what the user saw even if the day is
    // updated while the dialog is open.
    const deletion = this.deletion(day, entry);
    if (!(await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', about, confirm: 'pellora.Delete' }))) return;
    this.notDeleting.set(false);
    const isDeleted = await this.submission.send(deletion, PtaTimesheetWriteSuccess, PtaTimesheetWriteFail);
    // The entry is looked up only after the day has settled. Its absence counts as success if the
    // write succeeded or its outcome is unconfirmed; after a definite failure the page stays, even
    // if the entry has disappeared.
    const isGone = (await this.shown.settled()) && !this.entry() && (isDeleted || this.submission.isUnconfirmed());
    // When leaving, the entry stays hidden and the page keeps its loading state until it closes.
    // In all other cases, including a page that the user has already left, the entry may be shown
    // again.
    if (isGone && this.page.isShown()) this.page.leave(this.view().defaultHref);
    else this.notDeleting.set(true);
  }
}

@Component({
  selector: 'pta-clock-detail-page',
  imports: [PlaSharedModule, PtaCommonModule, PtaEntryFrameComponent],
  providers: [PageLoads],
  template: `
    <pta-entry-frame titleKey="pta.mob_clock_details" [page]="view()" (reload)="shown.reload()">
      @if (shownEntry(); as clock) {
        @if (shows('date')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_date' | translate">{{
            clock.time | plaDate: null : 'UTC'
          }}</pla-detail>
        }
        @if (shows('time')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_time' | translate">{{
            { date: clock.time, withMeridiem: true } | ptaTime
          }}</pla-detail>
        }
        @if (shows('type')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_type' | translate">{{
            clock.type.locName
          }}</pla-detail>
        }
        @if (clock.data && shows('data')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_data' | translate">{{
            clock.data
          }}</pla-detail>
        }
      }
    </pta-entry-frame>
  `,
})
export class PtaClockDetailPage extends EntryPage<PtaClockEntry> {
  private readonly key = injectQuery('clock');
  /** A clock has no id, only a key made of its contents. These are the keys that it gets by the user's changes. */
  private readonly enteredKeys = signal<readonly string[]>([]);
  protected readonly entryType = signal('Clocks' as const);
  /**
   * Tries the query's key first, then the entered ones in order; a key without a match adds
   * nothing to the list. With the keys A and B, a day that still has A shows A, and a day that has
   * only B shows B.
   */
  protected readonly entry = computed(() => {
    const clocks = this.workSummary()?.clocks?.clocks ?? [];
    const keys = [this.key(), ...this.enteredKeys()];
    return keys.flatMap(key => clocks.find(clock => clockKey(clock) === key) ?? []).at(0);
  });

  protected async edit(workSummary: PtaWorkSummary, clock: PtaClockEntry) {
    // Adds the new key behind the old one, so the page keeps finding the old clock until the
    // changed one takes its place in the day.
    const onSave = (entered: PtaClockEntry) => this.enteredKeys.update(keys => [...keys, clockKey(entered)]);
    // The inputs are a function, so they are read from the current day when it is called. The
    // arguments serve as a fallback if the day or the clock can't be found by then.
    await this.forms.open(
      async () => PtaClockFormComponent,
      () => ({ workSummary: this.workSummary() ?? workSummary, clock: this.entry() ?? clock, onSave }),
    );
    const saved = this.entry();
    // Moves the query on to the clock's present key. Without a match the old key stays.
    if (saved) this.key.set(clockKey(saved));
  }

  protected deletion(day: PtaWorkSummary, deleted: PtaClockEntry) {
    const shown = day.clocks!;
    // Compares objects, not contents, so the clock must come from this day's list; a copy would
    // remove nothing. A second clock with equal contents is kept.
    const clocks = shown.clocks.filter(clock => clock !== deleted);
    // Clocks are saved as a whole list: deleting the second of three sends the first and third,
    // along with the three that were shown.
    return SavePtaClocks({ ...this.changed(day), clocks: { ...shown, clocks }, shown });
  }
}

@Component({
  selector: 'pta-elapsed-time-page',
  imports: [PlaSharedModule, PtaCommonModule, PtaEntryFrameComponent, PtaTimesheetsMinutesPipe],
  providers: [PageLoads],
  template: `
    <pta-entry-frame titleKey="pta.mob_elapsed_time" [page]="view()" (reload)="shown.reload()">
      @if (shownEntry(); as elapsedTime) {
        @if (shows('hours')) {
          <pla-detail
            [label]="'pta.form.mob_timesheet.field_timesheet_details_elapsedts_elapsedtimes_hours' | translate"
            >{{ elapsedTime | ptaTimesheetsMinutes: true }}</pla-detail
          >
        }
        @for (code of codeFields; track code.field) {
          @if (shows(code.field)) {
            <pla-detail [label]="code.elapsedLabel | translate">{{
              elapsedTime | ptaLocalizationName: code.field
            }}</pla-detail>
          }
        }
      }
    </pta-entry-frame>
  `,
})
export class PtaElapsedTimePage extends EntryPage<PtaElapsedTime> {
  private readonly id = injectQuery('ovrId');
  protected readonly entryType = signal('ElapsedDetails' as const);
  /**
   * A missing id and a missing query both become an empty string, so they match each other. An id
   * of 42 matches the query "42".
   */
  protected readonly entry = computed(() =>
    this.workSummary()?.elapsedTimes?.find(({ ovrId }) => String(ovrId ?? '') === (this.id() ?? '')),
  );

  protected edit(workSummary: PtaWorkSummary, elapsedTime: PtaElapsedTime) {
    return this.forms.open(
      async () => PtaElapsedTimeFormComponent,
      () => ({ workSummary: this.workSummary() ?? workSummary, elapsedTime: this.entry() ?? elapsedTime }),
    );
  }

  protected deletion(day: PtaWorkSummary, { ovrId }: PtaElapsedTime) {
    return DeletePtaEntry({
      ...this.changed(day),
      workSummaryId: day.id,
      entryType: 'ElapsedDetails',
      id: ovrId ?? null,
    });
  }
}

/** A work detail or, with the query `entryType` "Premiums", a premium. */
@Component({
  selector: 'pta-work-detail-page',
  imports: [PlaSharedModule, PtaCommonModule, PtaEntryFrameComponent, PtaTimesheetsMinutesPipe, PtaTimesheetsRatePipe],
  providers: [PageLoads],
  template: `
    <pta-entry-frame [titleKey]="getTitle()" [page]="view()" (reload)="shown.reload()">
      @if (shownEntry(); as detail) {
        @if (detail.startTime && shows('startTime')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_starttime' | translate"
            >{{ { date: detail.startTime, withMeridiem: true } | ptaTime }}{{ otherDate(detail.startTime) }}</pla-detail
          >
        }
        @if (detail.endTime && shows('endTime')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_endtime' | translate"
            >{{ { date: detail.endTime, withMeridiem: true } | ptaTime }}{{ otherDate(detail.endTime) }}</pla-detail
          >
        }
        @if (shows('hours')) {
          <pla-detail [label]="'pellora.Hours' | translate">{{ detail | ptaTimesheetsMinutes: true }}</pla-detail>
        }
        @if (shows('rate')) {
          <pla-detail [label]="'pta.form.mob_timesheet.field_timesheet_details_workdetails_rate' | translate">{{
            detail | ptaTimesheetsRate: currencyFormat()
          }}</pla-detail>
        }
        @for (code of codeFields; track code.field) {
          @if (shows(code.field)) {
            <pla-detail [label]="code.label | translate">{{ detail | ptaLocalizationName: code.field }}</pla-detail>
          }
        }
        @if (detail.comments) {
          <pla-detail [label]="'pta.mob_comment' | translate">{{ detail.comments }}</pla-detail>
        }
      }
    </pta-entry-frame>
  `,
})
export class PtaWorkDetailPage extends EntryPage<PtaDetail> {
  private readonly id = injectQuery('id');
  private readonly index = injectQuery('index');
  private readonly type = injectQuery('entryType');
  /**
   * Any value other than "Premiums", or none, means a work detail.
   */
  protected readonly entryType = computed(() => (this.type() === 'Premiums' ? 'Premiums' : 'WorkDetails'));
  /**
   * An entry with an id is matched by id only, one without by its position. The query id=57 finds
   * the detail 57, while index=2 finds the third entry if that has no id. The position counts
   * within the full list of premiums or work details.
   */
  protected readonly entry = computed(() =>
    this.workSummary()?.[this.entryType() === 'Premiums' ? 'premiums' : 'workDetails']?.find(({ id }, index) =>
      id == null ? String(index) === this.index() : String(id) === this.id(),
    ),
  );

  /**
   * Details found by position can be viewed but get no edit or delete action. An id of 0 still
   * counts as one.
   */
  protected override hasId({ id }: PtaDetail): boolean {
    return id != null;
  }

  protected getTitle(): string {
    return this.entryType() === 'Premiums' ? 'pta.mob_premiums' : 'pta.mob_work_details';
  }

  protected edit(workSummary: PtaWorkSummary, detail: PtaDetail) {
    const mode: PtaDetailType = this.entryType();
    return this.forms.open(
      async () => PtaTimesheetDetailFormPage,
      () => ({ mode, workSummary: this.workSummary() ?? workSummary, detail: this.entry() ?? detail }),
    );
  }

  protected deletion(day: PtaWorkSummary, { id }: PtaDetail) {
    return DeletePtaEntry({ ...this.changed(day), workSummaryId: day.id, entryType: this.entryType(), id: id ?? null });
  }
}
