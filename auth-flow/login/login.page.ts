/*
 * Chooses between asking for the company and offering the sign-in, from the tenant state in the
 * store and the tokens an app provides. User actions only dispatch to the store, and the computed
 * signals then switch the view. The loading flags of the tenant lookup, the address check and the
 * company settings are joined into one stream, which opens and closes a single overlay. When the
 * company entry gives way to the sign-in, isFocusLost remembers that the focus has to move there,
 * possibly only after the overlay has closed, unless the user acts first.
 */
import {
  Component,
  DOCUMENT,
  DestroyRef,
  ElementRef,
  ViewContainerRef,
  afterRenderEffect,
  computed,
  inject,
  viewChild,
  type AfterViewInit,
  type OnInit,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { SenderName, TenantActions, appSenderName, logoAddress, runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { AppLoadingService, TitleService } from '@frame/ui';
import { AlertController, oneAtATime } from '@frame/ui/overlays';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngrx/store';
import { compSettingsFeature, tenantFeature } from '@session/tenant';
import { combineLatest, distinctUntilChanged, filter, map, of, switchMap, timer, type Observable } from 'rxjs';
import { ZuvButtonAriaDirective } from '../ui/button-aria.directive';
import { LumenoWelcomeCarouselComponent } from '../welcome/lumeno-welcome-carousel.component';
import {
  customBrandingLogo,
  customBrandingLogoAvailable,
  loginPageDynamicContent,
  showSupportModal,
  useAccessCode,
} from './login-inputs';
import { OidcLoginComponent } from './oidc-login.component';
import { TenantAssociationComponent } from './tenant-association.component';

/** The loading overlay stays open if the next step follows within this time, in milliseconds. */
const LOADING_GAP = 20;

/** Asks the user for their company until it is known, then lets them sign in. */
@Component({
  selector: 'pla-login',
  imports: [
    IonContent,
    LumenoWelcomeCarouselComponent,
    OidcLoginComponent,
    TenantAssociationComponent,
    TranslatePipe,
    ZuvButton,
    ZuvButtonAriaDirective,
    ZuvIcon,
  ],
  templateUrl: './login.page.html',
  styleUrl: './login.page.css',
  host: {
    class: 'no-auth-page',
    '(document:ionLoadingDidDismiss)': 'focusOnSignIn()',
    '(document:pointerdown)': 'leaveFocus()',
    '(document:keydown)': 'leaveFocus()',
  },
})
export class LoginPage implements OnInit, AfterViewInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly alertController = inject(AlertController);
  private readonly title = inject(TitleService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly document = inject(DOCUMENT);
  /**
   * Null if the app provides no content, and then nothing is created.
   */
  private readonly dynamicContent = inject(loginPageDynamicContent, { optional: true });
  protected readonly useAccessCode = inject(useAccessCode);
  protected readonly showSupportModal = inject(showSupportModal, { optional: true });
  protected readonly runningInLumeno = inject(runningInLumeno);
  /** Inside the shell, users only sign in in the sign-in app, which is about to open above the product app. */
  protected readonly canSignInHere = !this.runningInLumeno || inject(appSenderName) === SenderName.ZUV_AUTH_FLOW;

  private readonly ok = this.translation.instant('mobile.login.clear.tenant.ok');
  private readonly cancel = this.translation.instant('mobile.login.clear.tenant.cancel');

  /**
   * Has three states: true, false, and null as long as no lookup has given an answer.
   */
  private readonly isValidTenant = this.store.selectSignal(tenantFeature.selectIsValidTenant);
  private readonly isValidTenantLumeno = this.store.selectSignal(tenantFeature.selectIsValidTenantLumeno);
  private readonly isVlqTenant = this.store.selectSignal(tenantFeature.selectIsVelquistTenant);
  private readonly accessCode = this.store.selectSignal(tenantFeature.selectCompanyAccessCode);

  /** Whether the user must enter their company first. */
  private readonly isCompanyMissing = computed(() => {
    // Inside the shell only a definite false counts, so the company entry doesn't flash up before
    // the shell has answered.
    if (this.runningInLumeno) return this.isValidTenantLumeno() === false;
    // Without access codes, null leads straight to the sign-in, and the company is asked for only
    // after a lookup has failed. With access codes, null already asks for it.
    return this.isValidTenant() === false || (this.isValidTenant() === null && this.useAccessCode);
  });
  /**
   * A tenant of the workforce product keeps the company entry, even though a company is known.
   */
  protected readonly showCompanyEntry = computed(() => this.isCompanyMissing() || this.isVlqTenant());
  /**
   * Null unless the tenant is valid, so a code that was refused isn't presented as the user's
   * company.
   */
  protected readonly companyAccessCode = computed(() =>
    this.useAccessCode && (this.isValidTenant() || this.isValidTenantLumeno()) ? this.accessCode() : null,
  );

  /**
   * The token is optional; without it the value is false from the start. With it, the value is
   * undefined until the observable emits.
   */
  protected readonly useWarmHeader = toSignal(inject(customBrandingLogoAvailable, { optional: true }) ?? of(false));
  private readonly logo = toSignal(inject(customBrandingLogo, { optional: true }) ?? of(null));
  /**
   * Passes null or undefined on, so no address is built without a logo.
   */
  protected readonly customBrandingLogo = computed(() => {
    const logo = this.logo();
    return logo && logoAddress(logo);
  });

  private readonly heading = viewChild.required<ElementRef<HTMLElement>>('title');
  /**
   * Undefined while the sign-in isn't rendered. The host element is read instead of the component,
   * because the button is searched for inside it.
   */
  private readonly signIn = viewChild(OidcLoginComponent, { read: ElementRef<HTMLElement> });
  /** Whether the focus was lost with the company field. Not after the user has done something else. */
  private isFocusLost = false;

  private readonly placeholder = viewChild('dynamicContent', { read: ViewContainerRef });

  /**
   * True passes at once, false only after LOADING_GAP, and a new true cancels a waiting false. If
   * loading ends at 50 ms and starts again at 60 ms, the false due at 70 ms never comes, and
   * distinctUntilChanged drops the repeated true.
   */
  readonly isTenantDependencyLoading$: Observable<boolean> = combineLatest([
    this.store.select(tenantFeature.selectIsLookingUp),
    this.store.select(tenantFeature.selectIsCheckingUrl),
    this.store.select(compSettingsFeature.selectIsLoading),
  ]).pipe(
    map(flags => flags.some(Boolean)),
    switchMap(isLoading => (isLoading ? of(true) : timer(LOADING_GAP).pipe(map(() => false)))),
    distinctUntilChanged(),
  );

  constructor() {
    // Holds the value from the effect's last run, so that a change from entry to sign-in can be
    // told from a page that started with the sign-in.
    let hadCompanyEntry = false;
    afterRenderEffect(() => {
      // Must be worked out before the next line overwrites the previous value. It becomes true
      // only when the entry was shown before and is gone now.
      this.isFocusLost = hadCompanyEntry && !this.showCompanyEntry();
      hadCompanyEntry = this.showCompanyEntry();
      // The loading overlay keeps the focus while it is open.
      if (!this.document.querySelector('ion-loading')) this.focusOnSignIn();
    });
  }

  ngOnInit(): void {
    this.title.setTitle(this.translation.instant('mobile.login.welcomeToPellora'));
    // The overlay's own subscription to the loading stream: the current true is filtered out, and
    // the first false ends the overlay.
    const isDone$ = this.isTenantDependencyLoading$.pipe(filter(isLoading => !isLoading));
    // Each new start of loading opens one overlay. takeUntilDestroyed stands last so that it ends
    // the inner observable too.
    this.isTenantDependencyLoading$
      .pipe(
        filter(Boolean),
        switchMap(() => this.appLoading.watchObservable(isDone$, 'LoginPage.isTenantDependencyLoading$')),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  ngAfterViewInit(): void {
    this.loadDynamicContent();
  }

  /**
   * The new component is marked for check so that it is rendered by the next change detection, as
   * it is created after this view has been checked.
   */
  loadDynamicContent(): void {
    if (this.dynamicContent) this.placeholder()?.createComponent(this.dynamicContent).changeDetectorRef.markForCheck();
  }

  /**
   * Called after rendering and again when a loading overlay has been dismissed; whichever comes
   * first without an open overlay moves the focus.
   */
  protected focusOnSignIn(): void {
    if (!this.isFocusLost) return;
    // Reset before the wait below, so that a second call doesn't move the focus again.
    this.isFocusLost = false;
    const button = this.signIn()?.nativeElement.querySelector('zuv-button');
    // The button is a web component and can take the focus only once it is ready. Without a
    // rendered button nothing happens.
    void button?.componentOnReady().then(() => button.focus());
  }

  protected focusOnTitle(): void {
    this.heading().nativeElement.focus();
  }

  /**
   * Any tap or key press cancels the pending move, so the focus isn't pulled away from what the
   * user is doing.
   */
  protected leaveFocus(): void {
    this.isFocusLost = false;
  }

  clearTenant(): void {
    this.store.dispatch(TenantActions.ClearTenant());
  }

  /**
   * Only the confirming button clears the tenant. The promise settles when the alert is shown, not
   * when the user has answered.
   */
  readonly openDialog = oneAtATime(async () => {
    const alert = await this.alertController.create({
      header: this.translation.instant('mobile.login.clear.tenant.header'),
      message: this.translation.instant('mobile.login.clear.tenant.message'),
      buttons: [
        { text: this.ok, handler: () => this.clearTenant() },
        { text: this.cancel, role: 'cancel' },
      ],
    });
    await alert.present();
  });
}
