import { inject, signal, type WritableSignal } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { firstValueFrom } from 'rxjs';
import type { Checkin } from '../checkins-api';
import { CheckinsService } from '../checkins.service';

type Marks = WritableSignal<Record<string, boolean>>;

export const mark = (marks: Marks, id: string, value: boolean) => marks.update(all => ({ ...all, [id]: value }));

/** Which of the listed meetings somebody else is editing. Create it in a field of the page. */
export class MeetingLocks {
  private readonly checkinsService = inject(CheckinsService);
  private readonly logger = inject(LoggerService);

  readonly isCheckinsLocked: Marks = signal({});
  readonly isCheckinsPreviouslyLocked: Marks = signal({});

  /** The latest locks that came with each page of the list. */
  private locksByPage: (string[] | null | undefined)[] = [];

  /** Asks the gateway whether somebody else is editing the meeting. */
  async getLockMetadataForCheckin({ id }: Pick<Checkin, 'id'>): Promise<boolean> {
    if (!id) {
      const message = 'getLockMetadataForCheckin checkin value is null';
      this.logger.error(message);
      throw new Error(message);
    }
    const { getCheckinLock: lock } = await firstValueFrom(this.checkinsService.getLockMetaDataForCheckin(id));
    if (!lock) throw new Error('The response has no lock.');
    mark(this.isCheckinsLocked, id, !lock.available);
    return !lock.available;
  }

  /** Takes over the locks that came with a page of the list. */
  takeLocks(page: number, locks: string[] | null | undefined): void {
    // When the cache changes, the list emits its old locks again, which may be older than the latest lock check.
    if (locks && String(locks) === this.locksByPage[page]?.join()) return;
    this.locksByPage[page] = locks;
    this.updateCheckinsLockStatus(locks);
  }

  /** The list is being reloaded from this page on. */
  forgetFrom(page: number): void {
    this.locksByPage.splice(page);
  }

  private updateCheckinsLockStatus(activeCheckinLocks: string[] | null | undefined): void {
    if (!activeCheckinLocks) {
      this.logger.warn(
        'activeCheckinLocks is missing. Check the metadata of the parent call used to get activeCheckinLocks',
      );
      return;
    }
    for (const [id, wasLocked] of Object.entries(this.isCheckinsLocked())) {
      if (!wasLocked || activeCheckinLocks.includes(id)) continue;
      mark(this.isCheckinsPreviouslyLocked, id, true);
      mark(this.isCheckinsLocked, id, false);
    }
    // The user's own locks are in the list, too: that of an edit which is just ending, or of another window. If the gateway
    // doesn't say whose a lock is, the meeting stays open, and its actions ask again.
    for (const id of activeCheckinLocks) this.getLockMetadataForCheckin({ id }).catch(() => undefined);
  }
}
