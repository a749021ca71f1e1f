/*
 * Turns actions into texts, keys and menu options for the components that draw them, and runs
 * their handlers. It keeps no state of its own, so one instance can serve all headers.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ActionMenuService } from '../option-selector/action-menu.service';
import type { AppBarAction } from './app-bar-action';

/** Names, runs and lists the actions of headers. */
@Injectable({ providedIn: 'root' })
export class AppBarActionService {
  private readonly translation = inject(TranslationService);
  private readonly menus = inject(ActionMenuService);

  actionClicked(action: AppBarAction): void {
    // The handler's result isn't awaited: until the owner of the action sets `isBusy`, another tap
    // runs it again.
    if (!action.isBusy) action.handler();
  }

  getDefaultActionText(action: AppBarAction): string {
    return this.translation.fromLocalizedStringInstant(action.label) ?? '';
  }

  actionAutomationKey(action: AppBarAction): string {
    return this.getDefaultActionText(action);
  }

  /** The label, or the description if the action has no label. */
  getActionTitle(action: AppBarAction): string | null {
    // Needs `||` rather than `??`, because a missing label text arrives here as an empty string.
    return this.getDefaultActionText(action) || this.translation.fromLocalizedStringInstant(action.description);
  }

  trackByAction(index: number, { icon, label }: AppBarAction): string | number {
    // For example "edit|pellora.Edit". The key doesn't depend on the object, so a button keeps its
    // element when the list is rebuilt with new objects.
    return [icon, label?.value, label?.translationKey].filter(Boolean).join('|') || index;
  }

  /** Shows the menu behind "more". Without a `title`, its title is "More". */
  async showActionSheet(actions: readonly AppBarAction[], title?: string | null): Promise<void> {
    // Each option's `uid` is the action itself, so the choice needs no lookup.
    const chosen = await this.menus.show({
      title: title ?? undefined,
      menuOptions: actions.map(action => ({
        title: this.getActionTitle(action) ?? '',
        icon: action.icon,
        isDestructive: action.isDestructive,
        uid: action,
        duringTap: action.needsTap ? action.handler : undefined,
      })),
    });
    // An action with `needsTap` has already handed its handler to the menu as `duringTap`, so it
    // isn't called again here. Without a choice, nothing runs.
    if (!chosen?.needsTap) chosen?.handler();
  }
}
