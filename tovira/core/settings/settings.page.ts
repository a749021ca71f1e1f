/*
 * Shows the settings as two groups of entries that are recomputed when the products, the
 * availability flags or the language change. Inside the shell, `ngOnInit` reads the company's
 * products, and `takeProducts` then asks the workforce product for more, with the answers setting
 * the signals behind further entries. The language has two possible sources, the app's own
 * preference service or the workforce product; `isVelquistLanguage` decides between them for the
 * list, the current value and the saving alike. A `velquistLanguage` with an empty id means that
 * the stored language is unknown.
 */
import { Component, DestroyRef, computed, inject, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { BiometricsIconComponent } from '@session/auth/biometrics-icon.component';
import { ZuvIcon, ZuvList, ZuvListItem, ZuvSwitch } from '@bindings/generated/elements';
import { ShowToastLocalized, ToastType, runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { NavigationDataService, PagesService, type PageId } from '@frame/navigation';
import { AppLoadingService } from '@frame/ui/app-loading.service';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Store } from '@ngrx/store';
import { filter } from 'rxjs';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import {
  OptionSelectorModalComponent,
  type SelectorOption,
} from '../../ui/option-selector/option-selector-modal.component';
import { changeFailureKey } from '../../ui/forms/refusal';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';
import { MyselfDataService } from '../people/myself-data.service';
import { BiometricSettingService } from './biometric-setting.service';
import { FeedbackOpenerService } from './feedback-opener.service';
import { LanguagePreferenceService } from './language-preference.service';
import { TenantProductsService, type TenantProducts } from './tenant-products.service';
import { LoadUserPreferenceData } from './user-preference.effects';
import { WorkforceProfileService, type WorkforceLanguage } from './workforce-profile.service';

interface Entry {
  id: string;
  icon: string;
  title: string;
  /** The current value. */
  value?: string;
  /**
   * Set only on the biometrics entry, which is also the only one without `open`.
   */
  isBiometrics?: boolean;
  open?: () => void;
}

/**
 * An entry that doesn't apply is `false` in the lists of `groups`, which keeps its condition next
 * to its position; this guard drops it.
 */
const isShown = (entry: Entry | false | undefined): entry is Entry => !!entry;

/** The user's settings. Inside the shell, the company's other products add their own entries. */
@Component({
  selector: 'pla-settings-page',
  host: { class: 'no-auth-page' },
  imports: [
    AppBarComponent,
    BiometricsIconComponent,
    ContentAreaComponent,
    IonContent,
    IonHeader,
    OptionSelectorModalComponent,
    TranslatePipe,
    ZuvIcon,
    ZuvList,
    ZuvListItem,
    ZuvSwitch,
  ],
  providers: [BiometricSettingService],
  templateUrl: './settings.page.html',
})
export class SettingsPage implements OnInit {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly biometrics = inject(BiometricSettingService);
  private readonly feedback = inject(FeedbackOpenerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly loading = inject(AppLoadingService);
  private readonly myself = inject(MyselfDataService);
  private readonly tenantProducts = inject(TenantProductsService);
  private readonly workforce = inject(WorkforceProfileService);
  private readonly languages = inject(LanguagePreferenceService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly languageSelector = viewChild.required(OptionSelectorModalComponent);

  /**
   * False until the pages service answers, so the entry can appear late but isn't shown
   * prematurely.
   */
  private readonly hasPlayground = toSignal(inject(PagesService).isPageEnabled('PlaygroundPage'), {
    initialValue: false,
  });
  /**
   * Stays null outside the shell, until the products are read, and if reading them fails. `groups`
   * then uses its defaults, and `isVelquistLanguage` is false.
   */
  private readonly products = signal<TenantProducts | null>(null);

  private readonly velquistLanguages = signal<SelectorOption[]>([]);
  private readonly velquistLanguage = signal<WorkforceLanguage | null>(null);
  /** Null if the app is in another language, such as after a lost response: users can then choose theirs again. */
  private readonly shownVelquistLanguage = computed(() => {
    // An empty id counts as unknown: { id: '', name: 'English (United States)' } gives null even
    // if the app is in English.
    const { id, name } = this.velquistLanguage() ?? {};
    return id && name && this.languages.isShown(name) ? id : null;
  });
  /**
   * These three stay false until the workforce product confirms the feature; a failed request
   * leaves them false too.
   */
  private readonly isLocationAndJobPreferencesAvailable = signal(false);
  private readonly isWorkPreferencesAvailable = signal(false);
  private readonly isSyncMyScheduleAvailable = signal(false);

  /** Without the main product, the language comes from the workforce product. */
  private readonly isVelquistLanguage = computed(() => this.products()?.hasTov === false);
  protected readonly preferenceList = computed(() =>
    this.isVelquistLanguage() ? this.velquistLanguages() : this.languages.options(),
  );
  protected readonly currentLanguageCode = computed(() =>
    this.isVelquistLanguage() ? this.shownVelquistLanguage() : this.languages.currentCode(),
  );
  /**
   * Needs only the name, so the entry keeps showing the last known language while the id is
   * unknown.
   */
  private readonly currentLanguageLabel = computed(() =>
    this.isVelquistLanguage() ? this.velquistLanguage()?.name : this.languages.currentLabel(),
  );

  protected readonly groups = computed(() => {
    const inShell = this.runningInLumeno;
    // The defaults apply while `products` is null. Outside the shell `hasTov` is then true; inside
    // it is false, so the password and reset entries wait for the products. `hasVocora` is true in
    // both cases, so the notifications entry is there from the start.
    const { hasTov = !inShell, hasVlq = false, hasVocora = true } = this.products() ?? {};
    // The segment serves both as the entry's id and as the last part of the profile page's URL.
    const profilePage = (isAvailable: boolean, icon: string, title: string, segment: string): Entry | false =>
      isAvailable && { id: segment, icon, title, open: () => this.goToEditProfile(title, segment) };
    const settingsPage = (isAvailable: boolean, icon: string, title: string, id: PageId): Entry | false =>
      isAvailable && { id, icon, title, open: () => this.goToSettingsPage(id) };

    // The workforce product has no notification channels.
    const hasChannels = hasTov || hasVocora;
    const main = [
      settingsPage(hasChannels, 'notifications-outline', 'pellora.Notifications', 'NotificationSettingsPage'),
      profilePage(hasVlq, 'camera', 'mobile.common.changeProfilePhoto', 'change-picture'),
      settingsPage(inShell && hasTov, 'lock', 'mobile.common.changePassword', 'ChangePasswordPage'),
      hasTov &&
        this.biometrics.isAvailable() && {
          id: 'biometrics',
          icon: 'fingerprint',
          title: this.biometrics.titleKey(),
          isBiometrics: true,
        },
      settingsPage(inShell && hasTov, 'refresh', 'mobile.common.resetSettings', 'ResetSettingsPage'),
      {
        id: 'language',
        icon: 'language',
        title: 'pellora.Language',
        value: this.currentLanguageLabel(),
        // Read on the click, not while computing: a required view child throws if it is read
        // before the view exists.
        open: () => this.languageSelector().open(),
      },
      profilePage(
        this.isLocationAndJobPreferencesAvailable(),
        'location-sharp',
        'mobile.common.locationAndJobPreferences',
        'location-preferences',
      ),
      profilePage(
        this.isWorkPreferencesAvailable(),
        'time-outline',
        'mobile.common.workPreferences',
        'work-preferences',
      ),
      profilePage(
        this.isSyncMyScheduleAvailable(),
        'calendar-outline',
        'mobile.common.syncMySchedule',
        'sync-calendar',
      ),
      settingsPage(hasTov, 'apps', 'mobile.home.shortcuts', 'ManageShortcutsPage'),
    ];
    const about = [
      {
        id: 'feedback',
        icon: 'email',
        title: 'mobile.settings.sendFeedback',
        open: () => this.feedback.give(this.products()),
      },
      settingsPage(true, 'document', 'mobile.legal.title', 'TermsAndPrivacyPage'),
      settingsPage(this.hasPlayground(), 'basektball', 'mobile.menu.playground', 'PlaygroundPage'),
    ];
    // Neither group can become empty, as the language and feedback entries have no condition.
    return [main, about].map(group => group.filter(entry => isShown(entry as Entry | false)) as Entry[]);
  });

  ngOnInit(): void {
    if (this.runningInLumeno) {
      // Loads the user's own data when there is no id yet. The subscription lasts as long as the
      // page, so a later empty id triggers another load.
      this.myself
        .getMyDefaultId()
        .pipe(
          filter(id => !id),
          takeUntilDestroyed(this.destroyRef),
        )
        .subscribe(() => this.myself.load());
      // A failed read is ignored here and leaves `products` null, just as when the stream
      // completes without a value.
      this.loading
        .watchObservable(this.tenantProducts.get(), 'Setting.getUserProducts')
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe({ next: products => this.takeProducts(products), error: () => undefined });
    }
    this.store.dispatch(LoadUserPreferenceData({ showError: false }));
  }

  goToSettingsPage(id: PageId): void {
    this.navigation.forward(id);
  }

  goToEditProfile(title: string, segment: string): void {
    // `products` can't be null here: profile entries depend on `hasVlq` or on flags that are set
    // only after `takeProducts` has stored the products.
    this.workforce.openPage(this.products()!.velquistUrl, segment, this.translation.instant(title));
  }

  // Language

  updateLanguagePreference({ value }: SelectorOption): void {
    // The value is an id of the workforce product here, such as "3", but a language code such as
    // "fr" below.
    if (this.isVelquistLanguage()) return void this.updateVelquistLanguagePreference(value);
    this.loading
      .watchObservable(this.languages.choose(value), 'SettingsPage.updateLanguagePreference')
      .subscribe({ error: (error: unknown) => this.tellFailure(error) });
  }

  /**
   * Saves the choice in the workforce product, then switches the app. If the id is already the
   * stored one, no request is sent and only the app is switched. If the save isn't confirmed, the
   * stored language is read back. With "3" chosen, an answer of "3" means that the save went
   * through, "1" leads to a failure notice, and no answer leads to `awaitVelquistLanguage`.
   */
  async updateVelquistLanguagePreference(id: string): Promise<void> {
    const chosen = this.velquistLanguages().find(({ value }) => value === id);
    if (id !== this.velquistLanguage()?.id) {
      const { velquistUrl } = this.products()!;
      // A rejected request is handled like a refused one, since neither tells what is stored now.
      const isAccepted = await this.workforce.setLanguage(velquistUrl, id).catch(() => false);
      if (!isAccepted) {
        // Perhaps only the response was lost.
        const saved = await this.workforce.getCurrentLanguage(velquistUrl);
        if (!saved) return this.awaitVelquistLanguage(id);
        // Set before the comparison, so the page shows what is really stored even if the choice
        // was not taken over.
        this.velquistLanguage.set(saved);
        if (saved.id !== id) return this.tellFailure();
      }
    }
    this.languages.showLanguageNamed(chosen?.label.value ?? '');
    // Replacing the object also tells a pending `awaitVelquistLanguage` that its answer is out of
    // date.
    this.velquistLanguage.set({ id: chosen?.value ?? '', name: chosen?.label.value ?? '' });
  }

  /** As soon as there is a connection, shows the chosen language if the workforce product has it. */
  private awaitVelquistLanguage(chosenId: string): void {
    // Without an id, any language can be chosen.
    const unknown = { id: '', name: this.velquistLanguage()?.name ?? '' };
    this.velquistLanguage.set(unknown);
    this.tellFailure();
    // Not tied to the page's lifetime, so the app can still follow after the user has left the
    // page. The stream ends with the first language or at sign-out.
    this.workforce.awaitCurrentLanguage(this.products()!.velquistUrl).subscribe(saved => {
      // Compared by identity: `unknown` is a new object on each call, so any later `set` makes
      // this answer stale. Without the check, a late answer could overwrite a language that the
      // user has chosen in the meantime.
      if (this.velquistLanguage() !== unknown) return;
      this.velquistLanguage.set(saved);
      // If another language turns out to be stored, the entry shows its name but the app isn't
      // switched.
      if (saved.id === chosenId) this.languages.showLanguageNamed(saved.name);
    });
  }

  /**
   * The workforce path passes no error, because its failures arrive as false, null or a different
   * stored language.
   */
  private tellFailure(error?: unknown): void {
    const notice = { id: 'LANGUAGE_NOT_SAVED', translationKey: changeFailureKey(error), type: ToastType.Danger };
    this.store.dispatch(ShowToastLocalized(notice));
  }

  // The workforce product

  private takeProducts(products: TenantProducts): void {
    this.products.set(products);
    const { hasTov, hasVlq, velquistUrl } = products;
    // Without an address there is nothing to ask, so the flags and the workforce language keep
    // their initial values.
    if (!hasVlq || !velquistUrl) return;
    void this.workforce.getProfilePages(velquistUrl).then(pages => {
      // Null means that the request failed, which counts as not available.
      this.isLocationAndJobPreferencesAvailable.set(pages?.hasLocationAndJobPreferences ?? false);
      this.isWorkPreferencesAvailable.set(pages?.hasWorkPreferences ?? false);
    });
    void this.workforce.canSyncSchedule(velquistUrl).then(canSync => this.isSyncMyScheduleAvailable.set(canSync));
    // With the main product, the language belongs to the app's own service, so the workforce
    // product's languages aren't needed.
    if (hasTov) return;
    void this.languages.takeFromShell();
    void this.workforce.getLanguages(velquistUrl).then(languages => languages && this.velquistLanguages.set(languages));
    void this.workforce.getCurrentLanguage(velquistUrl).then(language => this.velquistLanguage.set(language));
  }
}
