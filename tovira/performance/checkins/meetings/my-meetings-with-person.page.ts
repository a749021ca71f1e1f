/*
 * Lists the user's meetings with one person and lets the user add, edit, copy, delete and refresh
 * them. Entering the page resolves the pair and loads the list, and each loaded page of the list
 * also feeds the lock state. Edit, copy and delete first ask the gateway about the lock; if
 * somebody else holds it, they just update the view. Completed changes lead to
 * `checkinsListRefresh`, which reloads the list from a given page on, and the action items with
 * it. Running actions are recorded per meeting id, so one meeting doesn't block another.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { LoggerService, ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { NavigationDataService, injectPage, injectQuery } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { IonFooter } from '@ionic/angular/ion-footer';
import {
  ActionMenuService,
  AddButtonComponent,
  FormOpener,
  PlaDatePipe,
  PlaSharedModule,
  ToastService,
  changeFailureKey,
} from '@tovira/ui';
import { combineLatest, filter, firstValueFrom, map, switchMap, tap } from 'rxjs';
import { ActionItemActions } from '../../action-items/action-item-actions.service';
import { PagedQuery } from '../../core';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { NEWEST_FIRST, type Checkin, type CheckinLock } from '../checkins-api';
import { CheckinsService } from '../checkins.service';
import type { EditedMeeting } from '../edit/meeting-edit-form.component';
import { MeetingPair } from '../meeting-pair';
import { PerformanceIsComplianceErasedPipe } from './compliance-erased.pipe';
import { MeetingActionItems } from './meeting-action-items';
import { MeetingLocks, mark } from './meeting-locks';
import { CheckinMeetingViewComponent } from './meeting-view.component';

/**
 * Both the size requested from the gateway and the divisor in `pageOf`. The two have to agree, or
 * a refresh would start at the wrong page.
 */
const PAGE_SIZE = 10;

/** The user's meetings with one person, each with the state of its edit lock. */
@Component({
  imports: [
    CheckinMeetingViewComponent,
    AddButtonComponent,
    IonFooter,
    PerformanceFirstNamePipe,
    PerformanceFullNamePipe,
    PlaSharedModule,
  ],
  templateUrl: './my-meetings-with-person.page.html',
  styles: `
    ion-footer {
      padding-bottom: var(--ion-safe-area-bottom, 0);
      background: var(--zuv_sys_color_surface_light);
    }

    ion-footer zuv-list-item {
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class MyMeetingsWithPersonPage {
  private readonly checkinsService = inject(CheckinsService);
  private readonly actionItemActions = inject(ActionItemActions);
  private readonly nav = inject(NavigationDataService);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  private readonly menus = inject(ActionMenuService);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly firstName = inject(PerformanceFirstNamePipe);
  private readonly isErased = inject(PerformanceIsComplianceErasedPipe);
  private readonly logger = inject(LoggerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly page = injectPage();

  /**
   * Has to stay above `actionItems` and `participantId`, whose initialisers use it.
   */
  protected readonly pair = new MeetingPair();
  protected readonly locks = new MeetingLocks();
  protected readonly actionItems = new MeetingActionItems(this.pair);
  private readonly participantId = this.pair.participantId;
  protected readonly loading$ = this.pair.loading$;
  protected readonly currentAction = injectQuery('a');

  /**
   * In `map`, `page` is the gateway's page information and hides the page number; `tap` sees the
   * number again. A missing list of locks stays undefined after the filter, which lets `takeLocks`
   * tell it from an empty one.
   */
  protected readonly meetings = new PagedQuery<Checkin>(page =>
    this.pair.currentPersonId$.pipe(
      switchMap(() =>
        this.checkinsService.watchCheckins({
          participant: this.participantId,
          page,
          size: PAGE_SIZE,
          sort: NEWEST_FIRST,
        }),
      ),
      map(({ _embedded, page }) => ({
        rows: _embedded?.checkInList ?? [],
        page,
        locks: _embedded?.activeCheckinLocks,
      })),
      // The gateway may name locks of other people's meetings, too.
      tap(({ rows, locks }) =>
        this.locks.takeLocks(
          page,
          locks?.filter(id => rows.some(row => row.id === id)),
        ),
      ),
    ),
  );
  protected readonly fullCheckinList = this.meetings.rows;
  protected readonly checkinsListLoading$ = this.meetings.loading$;
  protected readonly checkinsListIsEmpty$ = this.meetings.isEmpty$;
  protected readonly refreshInProgress = signal<Record<string, boolean>>({});
  /** The meetings whose action is running. Users can leave the editor while it saves, and go on with other meetings. */
  protected readonly isBusy = signal<Record<string, boolean>>({});

  constructor() {
    let isMeetingWanted = false;
    // Traced for `?a=add`: once the person is known, an emission with "add" clears the query and
    // sets the flag. The next one has no action, so the editor opens and the flag is reset.
    // `loading$` takes part because a change of the pair alone wouldn't emit. Other actions are
    // removed from the URL, too, but open nothing.
    combineLatest([toObservable(this.currentAction), this.loading$])
      .pipe(
        filter(() => !!this.pair.participant()),
        takeUntilDestroyed(),
      )
      .subscribe(([action]) => {
        // Remove the action from the URL first, so that neither a reload nor Back repeats it.
        if (action) this.currentAction.set(null);
        else if (isMeetingWanted) void this.onNewMeetingClick();
        isMeetingWanted = action === 'add';
      });
  }

  /**
   * Ionic keeps pages alive in its stack, so this runs on every entry and not just after creation.
   * The list is reloaded each time, while a known pair is kept.
   */
  ionViewWillEnter(): void {
    this.load();
  }

  protected load(): void {
    this.pair.load();
    this.checkinsListRefresh();
  }

  protected async displayActions(meeting: Checkin): Promise<void> {
    const text = (key: string) => this.translation.instant(key);
    // An erased meeting has no content left to edit or copy, so it can only be deleted.
    const chosen = await this.menus.show({
      title: this.translation.instant('mobile.perf.checkins.actions.header', { date: this.dateOf(meeting) }),
      menuOptions: [
        ...(this.isErased.transform(meeting)
          ? []
          : [
              { title: text('pellora.Edit'), icon: 'edit', uid: 'edit' },
              { title: text('mobile.perf.checkins.actions.copy'), icon: 'copy-outline', uid: 'copy' },
            ]),
        { title: text('pellora.Delete'), icon: 'trash', uid: 'delete' },
      ],
    });
    if (!chosen) return;
    // Marked only after a choice. The actions below are awaited, so the mark lasts until they are
    // done and their errors reach the `catch`; `finally` clears it after early returns, too.
    mark(this.isBusy, meeting.id, true);
    try {
      if (chosen === 'edit') await this.onEditMeetingClick(meeting);
      if (chosen === 'copy') await this.onCopyMeetingClick(meeting);
      if (chosen === 'delete') await this.onDeleteMeetingClick(meeting);
    } catch (error) {
      this.handleFailedCall(error, meeting);
    } finally {
      mark(this.isBusy, meeting.id, false);
    }
  }

  protected async onNewMeetingClick(): Promise<void> {
    if (!this.participantMayTakePart()) return;
    // The result is falsy if the editor didn't open or nothing was saved, and then there is
    // nothing new to load.
    if (await this.createEditModal()) this.checkinsListRefresh();
  }

  protected async onRefreshMeetingClick(meeting: Checkin): Promise<void> {
    mark(this.refreshInProgress, meeting.id, true);
    try {
      // The lock check has already cleared the locked mark, so the list that follows can't notice
      // that a lock has ended. That is why the mark for a former lock is set here.
      if (!(await this.locks.getLockMetadataForCheckin(meeting)))
        mark(this.locks.isCheckinsPreviouslyLocked, meeting.id, true);
      await this.updateMeetingView(meeting);
    } catch (error) {
      this.handleFailedCall(error, meeting);
    } finally {
      mark(this.refreshInProgress, meeting.id, false);
    }
  }

  protected onClickActionItemBanner(): void {
    if (this.actionItems.hasActionItems())
      this.nav.forward('MyActionItemsWithPersonPage', { params: { participantId: this.participantId } });
    else void this.actionItemActions.add(this.pair.currentPersonId()!, this.pair.participant()!);
  }

  private async onEditMeetingClick(meeting: Checkin): Promise<void> {
    if (await this.locks.getLockMetadataForCheckin(meeting)) return this.updateMeetingView(meeting);
    // The editor gets this record and not the row from the list, which may be older.
    const { checkIn } = await firstValueFrom(this.checkinsService.getCheckin(meeting.id));
    let lock: CheckinLock | undefined;
    try {
      lock = await firstValueFrom(this.checkinsService.obtainLockForCheckin(meeting.id));
    } catch (error) {
      // Handled here and not by the caller's `catch`, which would reload the list as well.
      this.logger.warn(`error locking meeting ${meeting.id}, error:`, { error });
      return this.tellFailure(meeting);
    }
    // Somebody else may have taken the lock since the check above. Only an explicit `false` ends
    // the edit here.
    if (lock?.available === false) {
      mark(this.locks.isCheckinsLocked, meeting.id, true);
      return this.updateMeetingView(meeting);
    }
    const answer = await this.createEditModal(checkIn, lock);
    // The editor releases the lock when it closes. If it didn't open, nobody else does.
    if (answer === null) return void (await firstValueFrom(this.checkinsService.releaseLockForCheckin(meeting.id)));
    // The user has had the current text in the editor, so the notice about the other person's edit
    // is out of date.
    mark(this.locks.isCheckinsPreviouslyLocked, meeting.id, false);
    this.checkinsListRefresh(this.pageOf(meeting));
  }

  private async onCopyMeetingClick(meeting: Checkin): Promise<void> {
    if (!this.participantMayTakePart()) return;
    if (await this.locks.getLockMetadataForCheckin(meeting)) return this.updateMeetingView(meeting);
    // Without an id, the editor treats the copy as a new meeting, and saving creates one instead
    // of changing the original.
    const copy = { ...meeting, id: null, createdAt: null, updatedAt: null };
    if (await this.createEditModal(copy)) this.checkinsListRefresh();
  }

  private async onDeleteMeetingClick(meeting: Checkin): Promise<void> {
    if (await this.locks.getLockMetadataForCheckin(meeting)) return this.updateMeetingView(meeting);
    // The user may have left during the lock check, and the question mustn't appear over another
    // page.
    if (!this.page.isShown()) return;
    const question = {
      header: 'mobile.perf.checkins.actions.delete.header',
      message: 'mobile.perf.checkins.actions.delete.message',
      confirm: 'pellora.Delete',
    };
    const name = this.firstName.transform(this.pair.participant());
    if (await this.dialogs.confirm(question, { date: this.dateOf(meeting), name })) await this.deleteMeeting(meeting);
  }

  private async deleteMeeting(meeting: Checkin): Promise<void> {
    // Worked out before the delete. Once the meeting is missing from the rows, `pageOf` would
    // answer 0.
    const page = this.pageOf(meeting);
    try {
      await firstValueFrom(this.checkinsService.deleteCheckin(meeting.id));
    } catch (error) {
      // Handling the error here keeps `displayActions` from reporting it a second time, and allows
      // a message specific to a failed change.
      return this.handleFailedCall(error, meeting, changeFailureKey(error));
    }
    this.logger.debug(`Deleted meeting with ID: ${meeting.id}`);
    this.toasts.showToastLocalized({
      id: 'MeetingDeletedSuccess',
      translationKey: 'mobile.perf.checkins.deleteMeeting.success',
      translationParams: { date: this.dateOf(meeting) },
      type: ToastType.Success,
    });
    this.checkinsListRefresh(page);
  }

  /** Resolves to the last save, if there was one, or to null if the editor wasn't opened. */
  private async createEditModal(
    meeting: EditedMeeting | null = null,
    lockMetadata: CheckinLock | null = null,
  ): Promise<unknown> {
    // The requests before this take time, and the user may have left. `null` tells
    // `onEditMeetingClick` that no editor will release the lock.
    if (!this.page.isShown()) return null;
    // Imported on demand, so the editor's code is loaded when it is first needed.
    const load = () => import('../edit/meeting-edit.modal').then(file => file.CheckinMeetingEditModal);
    return this.forms.open(load, {
      currentPersonId: this.pair.currentPersonId()!,
      participant: this.pair.participant()!,
      meeting,
      lockMetadata,
    });
  }

  private async updateMeetingView(meeting: Checkin): Promise<void> {
    this.checkinsListRefresh(this.pageOf(meeting));
    // Keeps the caller's busy or refresh mark until the new list is there. It relies on `load`
    // having set the loading state to true by now, as an old `false` would pass the filter at
    // once.
    await firstValueFrom(this.checkinsListLoading$.pipe(filter(isLoading => !isLoading)));
  }

  private checkinsListRefresh(page = 0): void {
    // An action can finish after the page was destroyed, and nothing should be loaded then.
    if (this.destroyRef.destroyed) return;
    // Has to precede the load: `takeLocks` skips locks equal to the last ones it got for a page,
    // so unchanged locks would otherwise not be checked again.
    this.locks.forgetFrom(page);
    this.meetings.load(page);
    this.actionItems.load();
  }

  /** The other person may have deleted the meeting, so the list is reloaded. */
  private handleFailedCall(error: unknown, meeting: Checkin, translationKey?: string): void {
    this.logger.error('A call about a meeting failed', { error, context: { meetingId: meeting.id } });
    this.tellFailure(meeting, translationKey);
    this.checkinsListRefresh(this.pageOf(meeting));
  }

  private tellFailure(meeting: Checkin, translationKey = 'mobile.core.error'): void {
    const header = this.translation.instant('mobile.perf.checkins.actions.header', { date: this.dateOf(meeting) });
    this.toasts.showToastLocalized({ header, translationKey, type: ToastType.Danger });
  }

  /**
   * Guards new meetings and copies, which need the other person to have access; edit and delete
   * don't ask. While the pair is unknown, the answer is no as well.
   */
  private participantMayTakePart(): boolean {
    if (this.pair.participantHasPermissions()) return true;
    const name = this.firstName.transform(this.pair.participant());
    this.toasts.showToastLocalized({
      translationKey: 'mobile.perf.checkins.participantHasNoAccess',
      translationParams: { name },
    });
    return false;
  }

  /**
   * Pages count from 0: index 23 gives floor(23 / 10) = 2. A meeting that isn't in the list has
   * index -1, which becomes 0, so the whole list is reloaded.
   */
  private pageOf({ id }: Pick<Checkin, 'id'>): number {
    const index = this.fullCheckinList().findIndex(meeting => meeting.id === id);
    return Math.floor(Math.max(index, 0) / PAGE_SIZE);
  }

  private dateOf({ schedule }: Checkin): string {
    return this.dates.transform(schedule?.startAt, 'longDate');
  }
}
