/*
 * Lists the quick links that the user may open, and lets them switch each one on or off or move it
 * by dragging, by key or from a menu. Every change takes the same path: `choices` copies the list,
 * the change is made in the copy, and `save` adds the links that can't be shown now and dispatches
 * the result. The page doesn't keep the list itself, but gets the new one back through
 * `QuickLinksService`. Positions always refer to the visible list, not to the saved one.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvIcon, ZuvSwitch } from '@bindings/generated/elements';
import { runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { ShortcutsService } from '@frame/navigation/shortcuts.service';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonReorder } from '@ionic/angular/ion-reorder';
import { IonReorderGroup } from '@ionic/angular/ion-reorder-group';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { LocalizedStringPipe } from '../../ui/localized-string/localized-string.pipe';
import { ListSpinnerComponent } from '../../ui/list/list-spinner.component';
import { ListPlaceholderComponent } from '../../ui/list/list-placeholder.component';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';
import { ActionMenuService } from '../../ui/option-selector/action-menu.service';
import { announce } from '../../ui/overlays/announce';
import { MyselfDataService } from '../people/myself-data.service';
import { LoadMyselfFail } from '../people/people.actions';
import { SetEmployeePreferences } from '../state/employee-preferences.slice';
import { QuickLinksService, SHORTCUTS_PREFERENCE, withHidden, type ShortcutChoice } from './quick-links.service';

/** Lets the user choose and sort the quick links on the home page. */
@Component({
  selector: 'pla-manage-shortcuts',
  imports: [
    AppBarComponent,
    ContentAreaComponent,
    IonContent,
    IonHeader,
    IonItem,
    IonLabel,
    IonList,
    IonReorder,
    IonReorderGroup,
    ListPlaceholderComponent,
    ListSpinnerComponent,
    LocalizedStringPipe,
    TranslatePipe,
    ZuvIcon,
    ZuvSwitch,
  ],
  templateUrl: './manage-shortcuts.page.html',
  styleUrl: './manage-shortcuts.page.css',
})
export class ManageShortcutsPage {
  private readonly store = inject(Store);
  private readonly shellShortcuts = inject(ShortcutsService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly myself = inject(MyselfDataService);
  /**
   * Empty until the id is known, which the rest of the page takes as "not loaded".
   */
  private readonly myId = toSignal(this.myself.getMyDefaultId(), { initialValue: '' });
  private readonly quickLinks = inject(QuickLinksService);
  private readonly menu = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);
  private readonly arranged = toSignal(this.quickLinks.arranged$);
  /**
   * Unlike `arranged`, this includes choices for links that can't be shown now. `save` needs them
   * so as not to lose them.
   */
  private readonly chosen = toSignal(this.quickLinks.chosen$, { initialValue: [] });

  /** Undefined until the user's id is known, because changes can't be saved without it. */
  protected readonly shortcuts = computed(() => (this.myId() ? this.arranged() : undefined));
  protected readonly hasFailed = signal(false);

  constructor() {
    // Hears only failures that happen while the page exists. An earlier one shows in the missing
    // id, which `ionViewWillEnter` checks.
    inject(Actions)
      .pipe(ofType(LoadMyselfFail), takeUntilDestroyed())
      .subscribe(() => this.hasFailed.set(true));
  }

  ionViewWillEnter(): void {
    // The request that the app sent at startup may have failed.
    if (!this.myId()) this.tryAgain();
  }

  protected tryAgain(): void {
    // Reset first, so that a new failure is what sets it again.
    this.hasFailed.set(false);
    this.myself.load();
  }

  protected reordered(event: CustomEvent<{ from: number; to: number; complete: (list: false) => void }>): void {
    const { from, to, complete } = event.detail;
    // Angular moves the rows when the list changes, so Ionic must not move them too.
    complete(false);
    // Ionic ends a drag with this event even if the row hasn't moved. Equal positions therefore
    // count as a tap, which opens the menu.
    if (from !== to) return this.move(from, to);
    // Ionic doesn't focus a tapped handle. When the menu closes, the focus returns to it.
    (event.target as HTMLElement).querySelectorAll('ion-reorder')[from].focus();
    // Not awaited, since the handler has nothing left to do once the menu is open.
    void this.offerMoves(event, from);
  }

  protected toggle(id: string, event: Event): void {
    const { checked } = (event as CustomEvent<{ checked: boolean }>).detail;
    // Read from the signal on each call, so the comparison below is with the latest state and not
    // with that of the last rendering.
    const choices = this.choices();
    // The switch also emits a change when the page itself sets it.
    if (choices.some(choice => choice.id === id && choice.enabled === checked)) return;
    this.save(choices.map(choice => (choice.id === id ? { id, enabled: checked } : choice)));
  }

  /** For users who can't drag. */
  protected async offerMoves(event: Event, from: number): Promise<void> {
    event.preventDefault();
    // The `uid` of each entry is the position to move to. From position 2, "up" is 1 and "down" is
    // 3; the first row can't go up, nor the last one down.
    const to = await this.menu.show({
      title: this.translation.instant('mobile.home.moveShortcut', { name: this.nameAt(from) }),
      menuOptions: [
        { title: this.translation.instant('cxhr.positionAutomation.moveUpLabel'), uid: from - 1, disabled: !from },
        {
          title: this.translation.instant('cxhr.positionAutomation.moveDownLabel'),
          uid: from + 1,
          disabled: from === this.choices().length - 1,
        },
      ],
    });
    // Compared with undefined because 0 is a valid target, the top of the list. A plain truth
    // check would ignore a move from the second row to the first.
    if (to !== undefined) this.move(from, to);
  }

  protected moveWithKey(event: Event, from: number, step: number): void {
    // Keeps the browser from also scrolling the page on an arrow key.
    event.preventDefault();
    this.move(from, from + step);
  }

  private move(from: number, to: number): void {
    const choices = this.choices();
    // The keyboard can ask for a place beyond either end, as with "up" on the first row. Nothing
    // is saved or announced then.
    if (to < 0 || to >= choices.length) return;
    // The name is read before saving, because afterwards another link may be at `from`. Users
    // count places from 1, hence `to + 1`.
    const [name, place, count] = [this.nameAt(from), to + 1, choices.length];
    // The inner `splice` runs first, so `to` is the place in the list without the moved link.
    // Moving A from 0 to 2 in A, B, C, D leaves B, C, D and then gives B, C, A, D.
    choices.splice(to, 0, ...choices.splice(from, 1));
    this.save(choices);
    // Says the new place aloud for users of screen readers, who can't see the row move.
    announce(this.translation.instant('mobile.home.shortcutPlace', { name, place, count }));
  }

  private nameAt(index: number): string {
    return this.translation.fromLocalizedStringInstant(this.shortcuts()?.[index].label) ?? '';
  }

  /**
   * Makes a new list with new objects, so `move` can splice it without changing the signal's
   * value. Labels and icons are left out, as they don't belong in the preferences.
   */
  private choices(): ShortcutChoice[] {
    return (this.shortcuts() ?? []).map(({ id, enabled }) => ({ id, enabled }));
  }

  private save(arranged: ShortcutChoice[]): void {
    // If S, P, N were chosen, P can't be shown and the user now has N, S, the result is N, P, S.
    // Visible links fill the visible places in their new order, and any left over go to the end.
    const choices = withHidden(arranged, this.chosen());
    this.store.dispatch(
      SetEmployeePreferences({ employeeId: this.myId(), preferences: { [SHORTCUTS_PREFERENCE]: choices } }),
    );
    // The shell keeps a copy, which `QuickLinksService` falls back on while the store has no
    // preferences for the user.
    if (this.runningInLumeno) this.shellShortcuts.upsertUserData(choices);
  }
}
