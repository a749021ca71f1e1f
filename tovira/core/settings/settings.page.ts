import { Component, DestroyRef, computed, inject, signal, viewChild, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { AuthDataService } from '@auth-flow/auth/auth-data.service';
import { localAuthEnrollmentPage } from '@auth-flow/auth/auth.effects';
import { BiometricTypes, BiometricsService } from '@auth-flow/auth/biometrics.service';
import { BiometricsIconComponent } from '@auth-flow/login/biometrics-icon.component';
import { ZuvIcon, ZuvList, ZuvListItem, ZuvSwitch } from '@bindings/generated/elements';
import {
  AuthActions,
  LumenoStorageKey,
  ShowToastLocalized,
  ToastType,
  pageWindow,
  runningInLumeno,
} from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslatePipe, TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { AppLoadingService } from '@frame/ui/app-loading.service';
import { DateFormatterService } from '@frame/ui/date-formatter.service';
import { ModalController } from '@frame/ui/overlays';
import { TitleService } from '@frame/ui/title.service';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Store } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { defer, filter, firstValueFrom, map, type Observable } from 'rxjs';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import {
  OptionSelectorModalComponent,
  type SelectorOption,
} from '../../ui/option-selector/option-selector-modal.component';
import { OpenUrlWindowService } from '../links/open-url-window.service';
import { MyselfDataService } from '../people/myself-data.service';
import { AppConfigService } from '../start/app-config.service';
import { FeedbackDisplayModal } from '../state/app.actions';
import { getAppVersion } from '../state/app.reducer';
import { feedbackMailUrl } from './feedback-mail';
import { LanguagePreferenceService } from './language-preference.service';
import { TenantProductsService, type TenantProducts } from './tenant-products.service';
import { LoadUserPreferenceData } from './user-preference.effects';
import { WorkforceProfileService, type WorkforceLanguage } from './workforce-profile.service';

/** The shell stores a value and tells it before the enrolment page looks. */
const ENROLLMENT_DELAY = 280;

interface Entry {
  id: string;
  icon: string;
  title: string;
  /** What is set now. */
  value?: string;
  isBiometrics?: boolean;
  open?: () => void;
}

const BIOMETRIC_LABELS: Partial<Record<BiometricTypes, string>> = {
  [BiometricTypes.FACE_ID]: 'mobile.authentication.faceId',
  [BiometricTypes.ANDROID_FINGERPRINT]: 'mobile.authentication.fingerprint',
};

const isShown = (entry: Entry | false | undefined): entry is Entry => !!entry;

/** What the user can set. Inside the shell the company's other products add entries of their own. */
@Component({
  selector: 'pla-settings-page',
  host: { class: 'no-auth-page' },
  imports: [
    AppBarComponent,
    BiometricsIconComponent,
    IonContent,
    IonHeader,
    OptionSelectorModalComponent,
    TranslatePipe,
    ZuvIcon,
    ZuvList,
    ZuvListItem,
    ZuvSwitch,
  ],
  templateUrl: './settings.page.html',
  styleUrl: '../../ui/cards.css',
})
export class SettingsPage implements OnInit {
  private readonly store = inject(Store);
  private readonly page = inject(pageWindow);
  private readonly destroyRef = inject(DestroyRef);
  private readonly auth = inject(AuthDataService);
  private readonly biometrics = inject(BiometricsService);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly modalController = inject(ModalController);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly titleService = inject(TitleService);
  private readonly loading = inject(AppLoadingService);
  private readonly device = inject(DeviceDetailsService);
  private readonly dates = inject(DateFormatterService);
  private readonly openUrl = inject(OpenUrlWindowService);
  private readonly myself = inject(MyselfDataService);
  private readonly tenantProducts = inject(TenantProductsService);
  private readonly workforce = inject(WorkforceProfileService);
  private readonly languages = inject(LanguagePreferenceService);
  private readonly feedbackAddress = inject(AppConfigService).config.feedbackAddress;
  private readonly loadEnrollmentPage = inject(localAuthEnrollmentPage);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly languageSelector = viewChild.required(OptionSelectorModalComponent);

  private readonly products = signal<TenantProducts | null>(null);
  private readonly biometricType = toSignal(this.biometrics.getBiometricType());
  protected readonly isBiometricsEnabled = signal(false);
  readonly isEnrolledInBiometricAuth$: Observable<boolean> = defer(() =>
    this.runningInLumeno
      ? this.shellData.watchUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED).pipe(map(Boolean))
      : this.auth.getIsEnrolledInLocalAuth(),
  );

  private readonly velquistLanguages = signal<SelectorOption[]>([]);
  private readonly velquistLanguage = signal<WorkforceLanguage | null>(null);
  private readonly isLocationAndJobPreferencesAvailable = signal(false);
  private readonly isWorkPreferencesAvailable = signal(false);
  private readonly isSyncMyScheduleAvailable = signal(false);

  /** Without the main product the language is that of the workforce product. */
  private readonly isVelquistLanguage = computed(() => this.products()?.hasTov === false);
  protected readonly preferenceList = computed(() =>
    this.isVelquistLanguage() ? this.velquistLanguages() : this.languages.options(),
  );
  protected readonly currentLanguageCode = computed(() =>
    this.isVelquistLanguage() ? (this.velquistLanguage()?.id ?? null) : this.languages.currentCode(),
  );
  private readonly currentLanguageLabel = computed(() =>
    this.isVelquistLanguage() ? this.velquistLanguage()?.name : this.languages.currentLabel(),
  );

  protected readonly groups = computed(() => {
    const inShell = this.runningInLumeno;
    const { hasTov = !inShell, hasVlq = false, hasVocora = true } = this.products() ?? {};
    const profilePage = (isAvailable: boolean, icon: string, title: string, segment: string): Entry | false =>
      isAvailable && { id: segment, icon, title, open: () => this.goToEditProfile(title, segment) };
    const settingsPage = (isAvailable: boolean, icon: string, title: string, id: string): Entry | false =>
      isAvailable && { id, icon, title, open: () => this.goToSettingsPage(id) };

    // The workforce product has no channels to choose from.
    const hasChannels = hasTov || hasVocora;
    const main = [
      settingsPage(hasChannels, 'notifications-outline', 'pellora.Notifications', 'NotificationSettingsPage'),
      profilePage(hasVlq, 'camera', 'mobile.common.changeProfilePhoto', 'change-picture'),
      settingsPage(inShell && hasTov, 'lock', 'mobile.common.changePassword', 'ChangePasswordPage'),
      this.hasBiometrics() && {
        id: 'biometrics',
        icon: 'fingerprint',
        title: BIOMETRIC_LABELS[this.biometricType()!] ?? 'mobile.authentication.touchId',
        isBiometrics: true,
      },
      settingsPage(inShell, 'refresh', 'mobile.common.resetSettings', 'ResetSettingsPage'),
      {
        id: 'language',
        icon: 'language',
        title: 'pellora.Language',
        value: this.currentLanguageLabel(),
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
        open: () => this.giveFeedback(),
      },
      settingsPage(true, 'document', 'mobile.legal.title', 'TermsAndPrivacyPage'),
    ];
    return [main, about].map(group => group.filter(entry => isShown(entry as Entry | false)) as Entry[]);
  });

  ngOnInit(): void {
    this.isEnrolledInBiometricAuth$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(isEnrolled => this.isBiometricsEnabled.set(isEnrolled));
    if (this.runningInLumeno) {
      this.myself
        .getMyDefaultId()
        .pipe(
          filter(id => !id),
          takeUntilDestroyed(this.destroyRef),
        )
        .subscribe(() => this.myself.load());
      this.loading
        .watchObservable(this.tenantProducts.get(), 'Setting.getUserProducts')
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe({ next: products => this.takeProducts(products), error: () => undefined });
    }
    this.store.dispatch(LoadUserPreferenceData({ showError: false }));
  }

  goToSettingsPage(id: string): void {
    this.navigation.forward(id);
  }

  goToEditProfile(title: string, segment: string): void {
    this.workforce.openPage(this.products()!.velquistUrl, segment, this.translation.instant(title));
  }

  // Biometric sign-in

  async biometricsAuthToggleOnChange(event: Event): Promise<void> {
    const { checked } = (event as CustomEvent<{ checked: boolean }>).detail;
    this.isBiometricsEnabled.set(checked);
    if (checked === (await firstValueFrom(this.isEnrolledInBiometricAuth$))) return;
    if (checked) {
      if (this.runningInLumeno) {
        this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_SKIPPED, value: false });
        await new Promise(resolve => setTimeout(resolve, ENROLLMENT_DELAY));
      }
      await this.presentLocalAuthEnrollmentPage();
    } else if (this.runningInLumeno) {
      this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_ENABLED, value: false });
      this.shellData.setUserData({ key: LumenoStorageKey.LOCAL_AUTH_SKIPPED, value: true });
    } else {
      this.store.dispatch(AuthActions.SkipBiometricEnrollment());
    }
  }

  async presentLocalAuthEnrollmentPage(): Promise<void> {
    const modal = await this.modalController.create({
      component: await this.loadEnrollmentPage(),
      backdropDismiss: false,
      animated: false,
    });
    await modal.present();
    this.titleService.setTitleByKey('mobile.authentication.touchId');
    await modal.onDidDismiss();
    this.titleService.setTitleByKey('pellora.Settings');
    this.isBiometricsEnabled.set(await firstValueFrom(this.isEnrolledInBiometricAuth$));
  }

  private hasBiometrics(): boolean {
    const type = this.biometricType();
    return type !== undefined && type !== BiometricTypes.NONE;
  }

  // Language

  updateLanguagePreference({ value }: SelectorOption): void {
    if (this.isVelquistLanguage()) return void this.updateVelquistLanguagePreference(value);
    this.loading
      .watchObservable(this.languages.choose(value), 'SettingsPage.updateLanguagePreference')
      .subscribe({ error: () => this.tellFailure() });
  }

  async updateVelquistLanguagePreference(id: string): Promise<void> {
    const chosen = this.velquistLanguages().find(({ value }) => value === id);
    if (id !== this.velquistLanguage()?.id) {
      const isSaved = await this.workforce.setLanguage(this.products()!.velquistUrl, id).catch(() => false);
      if (!isSaved) return this.tellFailure();
    }
    this.velquistLanguage.set({ id: chosen?.value ?? '', name: chosen?.label.value ?? '' });
  }

  private tellFailure(): void {
    const notice = { id: 'LANGUAGE_NOT_SAVED', translationKey: 'mobile.core.error', type: ToastType.Danger };
    this.store.dispatch(ShowToastLocalized(notice));
  }

  // The workforce product

  private takeProducts(products: TenantProducts): void {
    this.products.set(products);
    const { hasTov, hasVlq, velquistUrl } = products;
    if (!hasVlq || !velquistUrl) return;
    void this.workforce.getProfilePages(velquistUrl).then(pages => {
      this.isLocationAndJobPreferencesAvailable.set(pages?.hasLocationAndJobPreferences ?? false);
      this.isWorkPreferencesAvailable.set(pages?.hasWorkPreferences ?? false);
    });
    void this.workforce.canSyncSchedule(velquistUrl).then(canSync => this.isSyncMyScheduleAvailable.set(canSync));
    if (hasTov) return;
    void this.workforce.getLanguages(velquistUrl).then(languages => languages && this.velquistLanguages.set(languages));
    void this.workforce.getCurrentLanguage(velquistUrl).then(language => this.velquistLanguage.set(language));
  }

  // Feedback

  /** On the phone by mail, which tells support about the device. */
  private giveFeedback(): void {
    if (this.runningInLumeno && this.feedbackAddress) void this.sendEmailTo();
    else this.store.dispatch(FeedbackDisplayModal());
  }

  async sendEmailTo(): Promise<void> {
    const [device, version, name] = await Promise.all([
      firstValueFrom(this.device.deviceDetails),
      firstValueFrom(this.store.select(getAppVersion).pipe(filter(Boolean))),
      this.getUserName(),
    ]);
    const { connection } = this.page.navigator as Navigator & { connection?: { type?: string } };
    const url = feedbackMailUrl(this.feedbackAddress!, {
      model: device.model ?? '',
      type: connection?.type ?? '',
      version: version.version,
      osVersion: device.version ?? '',
      time: this.dates.format(new Date(), "yyyy-MM-dd'T'HH:mm:ss.SSSZZZZZ", null, 'en-US').replace('Z', '+00:00'),
      name,
    });
    this.openUrl.openInSystemBrowser(url);
  }

  private async getUserName(): Promise<string> {
    const { hasTov = true, velquistUrl = '' } = this.products() ?? {};
    if (!hasTov) return this.workforce.getUserName(velquistUrl);
    const myself = await firstValueFrom(this.myself.getMyself());
    return myself?.fullName ?? '';
  }
}
