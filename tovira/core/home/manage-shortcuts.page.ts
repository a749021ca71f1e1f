import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvIcon, ZuvSwitch } from '@bindings/generated/elements';
import { runningInLumeno } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { ShortcutsService } from '@frame/ui/shortcuts.service';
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
import { MyselfDataService } from '../people/myself-data.service';
import { LoadMyselfFail } from '../people/people.actions';
import { SetEmployeePreferences } from '../state/employee-preferences.feature';
import { QuickLinksService, SHORTCUTS_PREFERENCE, type ShortcutChoice } from './quick-links.service';

/** Lets the user choose and arrange what the home page leads to. */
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
  private readonly myId = toSignal(this.myself.getMyDefaultId(), { initialValue: '' });
  private readonly arranged = toSignal(inject(QuickLinksService).arranged$);

  /** Undefined until it is known whose they are: what is changed before that would be nobody's. */
  protected readonly shortcuts = computed(() => (this.myId() ? this.arranged() : undefined));
  protected readonly hasFailed = signal(false);

  constructor() {
    inject(Actions)
      .pipe(ofType(LoadMyselfFail), takeUntilDestroyed())
      .subscribe(() => this.hasFailed.set(true));
  }

  ionViewWillEnter(): void {
    // The app has asked when it started, perhaps in vain.
    if (!this.myId()) this.tryAgain();
  }

  protected tryAgain(): void {
    this.hasFailed.set(false);
    this.myself.load();
  }

  protected reordered({ detail }: CustomEvent<{ from: number; to: number; complete: (list: false) => void }>): void {
    // The rows move with the list: the page kit must leave them where they are.
    detail.complete(false);
    this.move(detail.from, detail.to);
  }

  protected toggle(id: string, event: Event): void {
    const { checked } = (event as CustomEvent<{ checked: boolean }>).detail;
    const choices = this.choices();
    // The switch also tells what the page has set.
    if (choices.some(choice => choice.id === id && choice.enabled === checked)) return;
    this.save(choices.map(choice => (choice.id === id ? { id, enabled: checked } : choice)));
  }

  /** The same by keyboard. */
  protected moveWithKey(event: Event, from: number, step: number): void {
    event.preventDefault();
    const handle = event.currentTarget as HTMLElement;
    this.move(from, from + step);
    // Its row has moved in the page, which takes the focus away.
    setTimeout(() => handle.focus());
  }

  private move(from: number, to: number): void {
    const choices = this.choices();
    if (from === to || to < 0 || to >= choices.length) return;
    choices.splice(to, 0, ...choices.splice(from, 1));
    this.save(choices);
  }

  private choices(): ShortcutChoice[] {
    return (this.shortcuts() ?? []).map(({ id, enabled }) => ({ id, enabled }));
  }

  private save(choices: ShortcutChoice[]): void {
    this.store.dispatch(
      SetEmployeePreferences({ employeeId: this.myId(), preferences: { [SHORTCUTS_PREFERENCE]: choices } }),
    );
    if (this.runningInLumeno) this.shellShortcuts.upsertUserData(choices);
  }
}
