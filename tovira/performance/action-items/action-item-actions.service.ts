/*
 * Carries out what users do with action items: add, edit, complete, delete and undo. Forms and
 * menus are opened from here, while the changes themselves go to the action item service. Failures
 * end in a toast instead of an exception, so callers needn't catch refused changes. The signal of
 * ids being deleted and the single undo toast are shared by all lists.
 */
import { Injectable, inject, signal } from '@angular/core';
import { LoggerService, ShowToast, ToastType, AuthActions } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ToastController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { ActionMenuService, FormOpener, ToastService, changeFailureKey, refusalOf } from '@tovira/ui';
import { firstValueFrom } from 'rxjs';
import { PerformanceUserService, type PerformanceUser } from '../core';
import { ActionItemService } from './action-item.service';
import type { ActionItem } from './action-items-api';

/**
 * In milliseconds, as the toast expects: ten seconds.
 */
const UNDO_TIME = 10_000;

/**
 * Changes action items for all lists that show them. Lives as long as the app, so that undo works on another page, too.
 */
@Injectable({ providedIn: 'root' })
export class ActionItemActions {
  private readonly actionItemService = inject(ActionItemService);
  private readonly userService = inject(PerformanceUserService);
  private readonly forms = inject(FormOpener);
  private readonly menus = inject(ActionMenuService);
  private readonly toastController = inject(ToastController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);

  /**
   * The toast of the latest deletion. It may already have closed, as the field isn't cleared.
   */
  private undoToast?: HTMLIonToastElement;
  /** The ids of the items that are being deleted. */
  readonly deleting = signal<readonly string[]>([]);

  constructor() {
    // Logging out removes the undo button, so it can't be used after the session. Another toast
    // takes its place as well.
    inject(Actions)
      .pipe(ofType(AuthActions.Logout, ShowToast))
      .subscribe(() => void this.undoToast?.dismiss());
  }

  async add(currentPersonId: string, participant: PerformanceUser): Promise<void> {
    const load = () => import('./action-item.modals').then(file => file.ActionItemAddModal);
    await this.forms.open(load, { currentPersonId, participant });
  }

  /**
   * Takes a function, so that the item is read when the user has chosen and not when the menu
   * opened. Closing the menu without a choice matches neither case and does nothing.
   */
  async showMenu(item: () => ActionItem, title: string, isWithPerson: boolean): Promise<void> {
    const chosen = await this.menus.show({
      title,
      menuOptions: [
        { title: this.translation.instant('pellora.Edit'), icon: 'edit', uid: 'edit' },
        { title: this.translation.instant('pellora.Delete'), icon: 'trash', uid: 'delete' },
      ],
    });
    if (chosen === 'edit') await this.edit(item, isWithPerson);
    if (chosen === 'delete') await this.delete(item());
  }

  /** Returns the item as the gateway has it now: unchanged if the change was refused. */
  async toggleComplete(item: ActionItem, completed: boolean): Promise<ActionItem> {
    this.logger.debug(`Marking action item: ${item.id} as completed=${completed}`);
    // Completing uses the current time of this device, and reopening clears it with null.
    const completedAt = completed ? new Date().toISOString() : null;
    try {
      await firstValueFrom(this.actionItemService.change(item, { completedAt }));
      this.logger.debug(`Mark action item with ID: ${item.id} as completed=${completed}`);
      // A copy: the item that was passed in stays as it was, so callers must use the result.
      return { ...item, completedAt };
    } catch (error) {
      this.tellFailure(item, error, 'mobile.perf.actionItems.saveFailed');
      return item;
    }
  }

  /** Sends nothing if the item already has that state. */
  async markComplete(item: ActionItem, completed: boolean): Promise<ActionItem> {
    // With a completion time and completed = true both sides are true, and the item comes back as
    // it is. With null and true they differ, and the change is sent.
    return !!item.completedAt === completed ? item : this.toggleComplete(item, completed);
  }

  private async edit(item: () => ActionItem, fromMyActionItemsPage: boolean): Promise<void> {
    const load = () => import('./action-item.modals').then(file => file.ActionItemEditModal);
    const loadInputs = async () => {
      const actionItem = item();
      const { id: currentPersonId } = await firstValueFrom(this.userService.getCurrentUser());
      const otherId = actionItem.assignee === currentPersonId ? actionItem.subject : actionItem.assignee;
      const participant = await firstValueFrom(this.userService.getPersonById(otherId));
      return { currentPersonId, participant, actionItem, fromMyActionItemsPage };
    };
    await this.forms.open(load, loadInputs);
  }

  private async delete(item: ActionItem): Promise<void> {
    // Creates a new array, because a signal doesn't notice a change inside the old one.
    this.deleting.update(ids => [...ids, item.id]);
    try {
      await firstValueFrom(this.actionItemService.setDeleted(item, true));
    } catch (error) {
      // Returns before the undo toast is made, but the finally block still runs and takes the id
      // out of the list.
      return this.tellFailure(item, error, 'mobile.perf.actionItems.deleteActionItem.failure');
    } finally {
      this.deleting.update(ids => ids.filter(id => id !== item.id));
    }
    this.logger.debug(`Deleted action item with ID: ${item.id}`);
    // Only one undo toast is kept, so deleting a second item ends the offer to undo the first.
    void this.undoToast?.dismiss();
    this.undoToast = await this.toastController.create({
      message: this.translation.instant('mobile.perf.actionItems.deleteActionItem.success'),
      position: 'bottom',
      color: 'dark',
      duration: UNDO_TIME,
      buttons: [
        {
          side: 'end',
          text: this.translation.instant('mobile.common.undo'),
          // The toast closes on the tap, as the handler returns nothing, and the request goes on
          // without it.
          handler: () => void this.undoDelete(item),
        },
      ],
    });
    await this.undoToast.present();
  }

  /**
   * Restores the item that the toast was made for, even if another page is open by now.
   */
  private async undoDelete(item: ActionItem): Promise<void> {
    try {
      await firstValueFrom(this.actionItemService.setDeleted(item, false));
      this.logger.debug(`Undo delete action item with ID: ${item.id}`);
    } catch (error) {
      this.tellFailure(item, error, 'mobile.perf.actionItems.undoDelete.failure');
    }
  }

  /**
   * The reason given with a refusal comes first. Without one, the text is chosen by the kind of
   * error, and refusedKey names the text for this action.
   */
  private tellFailure({ title }: ActionItem, error: unknown, refusedKey: string): void {
    const message = refusalOf(error) ?? this.translation.instant(changeFailureKey(error, refusedKey));
    this.toasts.showToast({ header: title, message, type: ToastType.Danger });
  }
}
