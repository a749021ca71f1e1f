import { AsyncPipe } from '@angular/common';
import { Component, DestroyRef, Input, inject, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { LoggerService, ToastType, isLoggedIn$ } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { isSame } from '@tovira/core/http/is-same';
import { contentsOf } from '@tovira/core/http/contents-of';
import { lookFor } from '@tovira/core/http/record-writes';
import { FormSubmission, ToastService, titleLine } from '@tovira/ui';
import moment from 'moment';
import { BehaviorSubject, defer, firstValueFrom, timer, type Subscription } from 'rxjs';
import type { PerformanceUser } from '../../core';
import { PerformanceFullNamePipe } from '../../shared/performance.pipes';
import {
  NEWEST_FIRST,
  type Checkin,
  type CheckinInput,
  type CheckinLock,
  type CheckinSaveResult,
} from '../checkins-api';
import { CheckinsService } from '../checkins.service';
import { CheckinMeetingEditFormComponent, type EditedMeeting, type SaveRequest } from './meeting-edit-form.component';

const CLOSE_WITH_ERROR = {
  header: 'mobile.perf.checkins.saveMeeting.closeWithError.header',
  message: 'mobile.perf.checkins.saveMeeting.closeWithError.message',
  cancel: 'mobile.perf.checkins.saveMeeting.closeWithError.keepEditing',
  confirm: 'mobile.common.close',
};
const SAVE_ERROR = 'mobile.perf.checkins.edit.header.saveError';
const RELOAD = {
  header: 'mobile.perf.checkins.edit.reload.header',
  message: 'mobile.perf.checkins.edit.reload.message',
  cancel: 'mobile.perf.checkins.saveMeeting.closeWithError.keepEditing',
  confirm: 'mobile.perf.checkins.edit.reload',
};

/** The meeting's text, to compare two versions of it. The gateway may store an empty text as null. */
const textOf = ({ title, topics }: Pick<Checkin, 'title' | 'topics'>) =>
  contentsOf([title ?? '', (topics ?? []).map(({ title, notes }) => [title ?? '', notes ?? ''])]);

/** Edits a meeting while holding its lock. Closes with the saved meeting as `data`, if anything was saved. */
@Component({
  imports: [AsyncPipe, CheckinMeetingEditFormComponent],
  template: `
    <pla-checkin-meeting-edit-form
      [currentPersonId]="currentPersonId"
      [participant]="participant"
      [meeting]="savedMeeting()"
      [saveError]="!!(saveError$ | async)"
      [submission]="submission"
      [manualSaveInProgress]="!!(manualSaveInProgress$ | async) || !!(loading$ | async)"
      (submit)="onFormSubmit($event)"
      (cancel)="onFormCancel()"
      (reload)="onFormReload()" />
  `,
})
export class CheckinMeetingEditModal implements OnInit {
  private readonly checkinsService = inject(CheckinsService);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly fullName = inject(PerformanceFullNamePipe);
  /** The form shows a failure in its own banner, which users who have left no longer see. */
  protected readonly submission: FormSubmission = new FormSubmission(
    () => (this.submission.wasAbandoned ? this.translation.instant(SAVE_ERROR) : ''),
    { staysEditable: true },
  );
  private readonly toasts = inject(ToastService);
  private readonly logger = inject(LoggerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly isSignedIn = toSignal(inject(isLoggedIn$));
  private readonly form = viewChild.required(CheckinMeetingEditFormComponent);

  @Input({ required: true }) currentPersonId!: string;
  @Input({ required: true }) participant!: PerformanceUser;
  @Input() meeting: EditedMeeting | null = null;
  @Input() lockMetadata: CheckinLock | null = null;

  /** The meeting as the gateway last confirmed it. */
  protected readonly savedMeeting = signal<EditedMeeting | null>(null);

  protected readonly saveError$ = new BehaviorSubject(false);
  protected readonly manualSaveInProgress$ = new BehaviorSubject(false);
  protected readonly loading$ = new BehaviorSubject(true);
  private readonly autoSaveInProgress$ = new BehaviorSubject(false);

  private lastSuccessUpdateResponse?: CheckinSaveResult;
  private lastSaveError: unknown;
  /** What was sent since the gateway last confirmed a save. It may have arrived all the same. */
  private unconfirmed: CheckinInput[] = [];
  private lockTimer?: Subscription;
  /** Settles when no automatic save is running or waiting. */
  private autoSaves = Promise.resolve();
  private waitingAutoSave?: CheckinInput;
  private hasEnded = false;

  ngOnInit(): void {
    this.savedMeeting.set(this.meeting);
    this.createLockExpiryTimer();
    this.loading$.next(false);
  }

  /** If something else closes the modal, such as a link to another page, the last changes are still saved. */
  async ionViewWillLeave(): Promise<void> {
    if (this.hasEnded || this.manualSaveInProgress$.value || !this.isSignedIn()) return;
    if (this.form().hasUnsavedChanges()) this.form().autosave();
    this.hasEnded = true;
    await this.autoSaves;
    if (this.saveError$.value) this.tell(SAVE_ERROR, ToastType.Danger, this.heading());
    await this.releaseLockForCheckin();
  }

  /** One save at a time: two would create the meeting twice, or the second would be refused as outdated. */
  protected async onFormSubmit({ checkin, autosave }: SaveRequest): Promise<void> {
    if (this.hasEnded || this.manualSaveInProgress$.value || this.loading$.value) return;
    if (autosave) {
      this.waitingAutoSave = checkin;
      if (!this.autoSaveInProgress$.value) this.autoSaves = this.runAutoSaves();
      return;
    }
    await this.finish(async () => {
      const maySend = !this.autoSaveInProgress$.value || (await this.handleManualSaveWhileAutoSaving());
      return maySend && (await this.save(checkin, true));
    }, 'mobile.perf.checkins.saveMeeting.success');
  }

  protected async onFormCancel(): Promise<void> {
    if (this.manualSaveInProgress$.value) return;
    await this.finish(async () => {
      await this.autoSaves;
      return !this.saveError$.value;
    });
  }

  protected async onFormReload(): Promise<void> {
    const id = this.savedMeeting()?.id;
    if (!id || this.loading$.value || !(await this.dialogs.confirm(RELOAD))) return;
    this.loading$.next(true);
    this.waitingAutoSave = undefined;
    await this.autoSaves;
    try {
      const { checkIn: meeting } = await firstValueFrom(this.checkinsService.getCheckin(id));
      this.logger.debug(`Reloaded 1:1 meeting with ID: ${id}`);
      this.savedMeeting.set(meeting);
      this.form().fill(meeting);
      this.unconfirmed = [];
      this.saveError$.next(false);
      await this.renewLock(id);
    } catch {
      this.tell('mobile.core.error', ToastType.Danger);
    } finally {
      this.loading$.next(false);
    }
  }

  /**
   * A user who has to reload has usually lost the lock. Without a new one, the other person could edit at the same
   * time.
   */
  private async renewLock(id: string): Promise<void> {
    if (this.hasEnded) return;
    this.lockMetadata = (await firstValueFrom(this.checkinsService.obtainLockForCheckin(id))) ?? null;
    // If the other person has it, the list below the modal says so.
    if (this.lockMetadata?.available === false) await this.close();
    else this.createLockExpiryTimer();
  }

  private async runAutoSaves(): Promise<void> {
    this.autoSaveInProgress$.next(true);
    while (this.waitingAutoSave) {
      const checkin = this.waitingAutoSave;
      this.waitingAutoSave = undefined;
      if (await this.save(checkin, false)) this.createLockExpiryTimer();
      else this.logger.debug('Failed to auto save checkin', { error: this.lastSaveError });
    }
    this.autoSaveInProgress$.next(false);
  }

  /** Waits for the automatic save; false if it has failed. */
  private async handleManualSaveWhileAutoSaving(): Promise<boolean> {
    // The manual save includes that content.
    this.waitingAutoSave = undefined;
    await this.autoSaves;
    return !this.saveError$.value;
  }

  private async save(checkin: CheckinInput, refetch: boolean): Promise<boolean> {
    try {
      // If the response to an earlier save was lost, go on from the version that it has made.
      if (this.unconfirmed.length) await this.findArrived(checkin);
      this.unconfirmed.push(checkin);
      try {
        await this.send(checkin, refetch);
      } catch (error) {
        const look$ = defer(() => this.findArrived(checkin));
        const arrived = await firstValueFrom(lookFor(error, look$)).catch(() => undefined);
        if (!arrived) throw error;
        // An earlier save arrived only after it was looked for, so this one was refused as outdated.
        if (textOf(arrived) !== textOf(checkin)) await this.send(checkin, refetch);
      }
      this.unconfirmed = [];
      this.saveError$.next(false);
    } catch (error) {
      this.lastSaveError = error;
      this.saveError$.next(true);
    }
    return !this.saveError$.value;
  }

  private async send({ templateId, ...content }: CheckinInput, refetch: boolean): Promise<void> {
    // Read the id and the version only now: an earlier save may have changed them while this one was waiting.
    const { id, updatedAt } = this.savedMeeting() ?? {};
    const answer = id
      ? (
          await firstValueFrom(
            this.checkinsService.updateCheckin({ ...content, id, updatedAtOrBefore: updatedAt! }, refetch),
          )
        ).updateCheckInV2
      : (await firstValueFrom(this.checkinsService.createCheckin({ ...content, templateId }, refetch))).createCheckInV2;
    this.savedMeeting.set({ ...content, id: answer.id, createdAt: answer.createdAt, updatedAt: answer.updatedAt });
    this.lockMetadata = answer;
    this.lastSuccessUpdateResponse = answer;
  }

  /**
   * Looks for an unconfirmed save in the meeting as it is stored now, and continues from that version. Finds nothing if
   * somebody has written something else since, be it the user in another window: that must not be overwritten.
   */
  private async findArrived({ schedule }: CheckinInput): Promise<Checkin[]> {
    const saved = this.savedMeeting();
    const stored = saved?.id
      ? (await firstValueFrom(this.checkinsService.getCheckin(saved.id))).checkIn
      : await this.findCreatedMeeting(schedule);
    const isArrived =
      stored?.updatedBy === this.currentPersonId && this.unconfirmed.some(sent => textOf(sent) === textOf(stored));
    if (!isArrived) return [];
    this.savedMeeting.set({ ...saved, ...stored });
    this.lastSuccessUpdateResponse = { available: true, ...stored };
    return [stored];
  }

  /** Finds a meeting that was created although the response was lost. Its start is that of this form. */
  private async findCreatedMeeting({ startAt }: CheckinInput['schedule']): Promise<Checkin | undefined> {
    const latest = await firstValueFrom(
      this.checkinsService.watchCheckins({ participant: this.participant.id, sort: NEWEST_FIRST }),
    );
    return latest._embedded?.checkInList?.find(
      ({ schedule }) => !!schedule?.startAt && isSame(startAt, schedule.startAt),
    );
  }

  /** Closes the modal after the last save, or asks what to do if that has failed. */
  private async finish(saveAll: () => Promise<boolean>, successKey?: string): Promise<void> {
    this.manualSaveInProgress$.next(true);
    const save = async () => {
      if (!(await saveAll())) throw this.lastSaveError;
      await this.end();
      return this.lastSuccessUpdateResponse ?? false;
    };
    if (await this.submission.run(save, { saved: successKey ? { translationKey: successKey } : undefined })) return;
    this.logger.error('Failed to save checkin', { error: this.lastSaveError });
    if (this.submission.wasAbandoned || (await this.dialogs.confirm(CLOSE_WITH_ERROR))) return this.close();
    this.manualSaveInProgress$.next(false);
    // The network may have returned while the question was open.
    this.form().autosave();
  }

  private createLockExpiryTimer(): void {
    this.lockTimer?.unsubscribe();
    const lockUntil = this.lockMetadata?.lockUntil;
    const meetingId = this.savedMeeting()?.id;
    if (!lockUntil) {
      if (meetingId)
        this.logger.warn('Editing meeting with partial or missing lock metadata', { context: { meetingId } });
      return;
    }
    const remaining = moment.utc(lockUntil).diff(moment.utc());
    // If a fresh lock seems to have expired, this device's clock is wrong. The version check still protects the text.
    if (!(remaining > 0) || this.destroyRef.destroyed) return;
    this.lockTimer = timer(remaining)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.handleLockTimeout());
    this.logger.debug(`Created checkin lock timer for ${remaining}ms`);
  }

  /**
   * Closes the modal if the user is idle, so that the other person can edit. Saving unsaved changes renews the lock.
   */
  private async handleLockTimeout(): Promise<void> {
    if (this.manualSaveInProgress$.value || this.autoSaveInProgress$.value || this.loading$.value) return;
    if (this.form().hasUnsavedChanges()) return this.form().autosave();
    this.manualSaveInProgress$.next(true);
    await this.close();
    this.tell('mobile.perf.checkins.edit.lockExpired', ToastType.Informational);
  }

  private async close(): Promise<void> {
    if (this.hasEnded) return;
    await this.end();
    if (!this.destroyRef.destroyed) await this.submission.close(this.lastSuccessUpdateResponse);
  }

  /** Call it before the modal closes: the page below then reloads its list, which contains the locks. */
  private async end(): Promise<void> {
    this.hasEnded = true;
    await this.releaseLockForCheckin();
  }

  private async releaseLockForCheckin(): Promise<void> {
    this.lockTimer?.unsubscribe();
    const meetingId = this.savedMeeting()?.id;
    if (!meetingId || this.lockMetadata?.available === false) return;
    try {
      await firstValueFrom(this.checkinsService.releaseLockForCheckin(meetingId));
      this.logger.debug('Lock released for checkin', { context: { meetingId } });
    } catch (error) {
      this.logger.error('Failed to release lock for checkin', { error, context: { meetingId } });
    }
  }

  /** The form's title and the line below it, for users who no longer see them. */
  private heading(): string {
    const name = this.fullName.transform(this.participant);
    return titleLine(
      this.translation.instant('mobile.perf.checkins.oneOnOneMeetingTitle'),
      this.translation.instant('mobile.perf.checkins.edit.sharedWith', { name }),
    );
  }

  private tell(translationKey: string, type: ToastType, header?: string): void {
    this.toasts.showToastLocalized({ header, translationKey, type });
  }
}
