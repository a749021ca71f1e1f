import {
  Component,
  DestroyRef,
  Injector,
  SecurityContext,
  afterNextRender,
  computed,
  effect,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { ZuvTembraShell } from '@bindings/generated/elements';
import { LoggerService, isLoggedIn$, pageSession, pageWindow, runningInLumeno } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { NavigationDataService, PagesService, isSplitViewSupported$ } from '@frame/navigation';
import { TitleService } from '@frame/ui';
import { ModalController } from '@frame/ui/overlays';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Platform } from '@ionic/angular/platform';
import { Store } from '@ngrx/store';
import type { WebViewPackage } from '@plugins/phone-plugins';
import { Products } from '@shell/common/constants';
import { filter, firstValueFrom, fromEvent } from 'rxjs';
import { findTitle, keepFocus } from '../../ui/layout/keep-focus';
import { ignoreSecondTaps } from '../../ui/layout/second-taps';
import { CustomBrandingFacade } from '../branding';
import { HOST_PAGE_URL } from '../environment';
import { englishElementTexts } from '../start/later-elements';
import { AppSetWebViewVersion, PageWithToolbarEntered, PageWithoutToolbarEntered } from '../state/app.actions';
import { getSupportCode } from '../state/app.reducer';
import { AppShellComponent } from './app-shell.component';
import { barColor, brandingStyle, themeOf } from '../branding/branding-style';
import { IonActivatedRouteService } from './ion-activated-route.service';
import { PageAddresses } from './page-addresses';
import { ShellHistory } from './shell-history';
import { ShellNavigationService } from './shell-navigation.service';
import { SwipeBackDirective } from './swipe-back.directive';

/** The colour of the bar that `index.html` shows until the app has started. */
const START_BAR = 'tov.startBar';
const CHROME_PACKAGE = 'com.android.chrome';
/**
 * Users of older web views are asked to update. The app itself needs a much newer one (`.browserslistrc`), so the question
 * only appears in builds whose scripts target older web views.
 */
const FIRST_WITH_CSS_VARIABLES = 49;
/** The first version that doesn't restore the page's height when the keyboard closes. */
const FIRST_WITHOUT_REFLOW = 76;
const SYSTEM_LABEL = 'Android System WebView';
/** How long the sections of a new page wait for each other, in milliseconds. As in "kit.css". */
const PAGE_START = 4000;

/** Holds the router outlet with all pages, and handles page changes. */
@Component({
  selector: 'app-root',
  imports: [AppShellComponent, IonRouterOutlet, SwipeBackDirective, ZuvTembraShell],
  templateUrl: './app.component.html',
  styleUrl: './app.component.css',
})
export class AppComponent {
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly pages = inject(PagesService);
  private readonly translation = inject(TranslationService);
  private readonly titleService = inject(TitleService);
  private readonly shellHistory = inject(ShellHistory);
  private readonly platform = inject(Platform);
  private readonly modalController = inject(ModalController);
  private readonly device = inject(DeviceDetailsService);
  private readonly activatedRoutes = inject(IonActivatedRouteService);
  private readonly addresses = inject(PageAddresses);
  private readonly page = inject(pageWindow);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly destroyRef = inject(DestroyRef);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly session = inject(pageSession);
  private readonly isLoggedIn = toSignal(inject(isLoggedIn$));
  private readonly outlet = viewChild.required<IonRouterOutlet>('mainOutlet');

  private readonly pageName = signal('');
  private readonly pageLabel = computed(() => this.pageName() && this.pages.getPageByPageName(this.pageName())?.label);
  private readonly shownPage = signal<HTMLElement | undefined>(undefined);
  /** The page's heading, used as its title if the page registry has no name for it. */
  private readonly heading = signal('');
  private osVersion = 0;

  protected readonly supportCode = this.store.selectSignal(getSupportCode);
  private readonly colors = toSignal(inject(CustomBrandingFacade).getCustomBrandingColors);
  protected readonly branding = computed(() =>
    this.sanitizer.sanitize(SecurityContext.STYLE, brandingStyle(this.colors())),
  );
  protected readonly theme = computed(() => themeOf(this.colors()));
  protected readonly userLanguage = toSignal(this.translation.currentLang$);
  protected readonly defaultLanguage = DEFAULT_LANGUAGE;
  /** For other languages, the elements load their texts themselves. */
  protected readonly elementTexts = computed(() =>
    /^en\b/.test(this.userLanguage() ?? DEFAULT_LANGUAGE) ? englishElementTexts() : undefined,
  );

  /** Whether the first page is still loading. */
  protected readonly isOpening = signal(true);
  /** Whether a page is open in the outlet beside the main one. */
  protected readonly hasSplitPage = signal(false);
  private readonly isSplitViewSupported = toSignal(inject(isSplitViewSupported$));
  protected readonly isSplit = computed(() => this.hasSplitPage() && this.isSplitViewSupported() === true);

  constructor() {
    effect(() => {
      const label = this.pageLabel();
      const title = label ? this.translation.fromLocalizedStringInstant(label) : this.heading();
      if (title) this.titleService.setTitle(title);
      else this.titleService.setTitleNoBranding('Tovira');
    });
    // For the start of "index.html".
    effect(() => {
      const color = this.isLoggedIn() && (barColor(this.colors()) ?? 'var(--pla-header)');
      if (color) this.session.setItem(START_BAR, color);
      else this.session.removeItem(START_BAR);
    });
    // The heading may appear or change when the page's data loads.
    effect(onCleanup => {
      const page = this.shownPage();
      if (!page || this.pageLabel()) return;
      const readHeading = () => this.heading.set(findTitle(page)?.textContent.trim() ?? '');
      readHeading();
      const changes = new MutationObserver(readHeading);
      changes.observe(page, { childList: true, characterData: true, subtree: true });
      onCleanup(() => changes.disconnect());
    });
    // Until then, the page's sections wait for those above them (see "kit.css").
    const markPageInUse = ({ target }: Event) =>
      (target as Element | null)?.closest?.('ion-router-outlet > .ion-page')?.classList.add('is-in-use');
    for (const type of ['click', 'keydown']) this.onWindow(type, markPageInUse);
    // Later, a section may load again by itself: those below it then stay visible.
    effect(onCleanup => {
      const page = this.shownPage();
      const wait = setTimeout(() => page?.classList.add('is-in-use'), PAGE_START);
      onCleanup(() => clearTimeout(wait));
    });
    if (this.runningInLumeno) {
      inject(ShellNavigationService).start(() => this.completeInPageNavigation());
    }
    void this.watchPhone();
    keepFocus(this.page.document);
    ignoreSecondTaps(this.page.document);

    // Some navigations don't add a page to the stack: a hub switches to another of its pages, or a page shows another
    // day or search. The element that had the focus may be removed with the old content.
    const injector = inject(Injector);
    const navigated$ = inject(Router).events.pipe(filter(event => event instanceof NavigationEnd));
    navigated$.pipe(takeUntilDestroyed()).subscribe(() => {
      const isHub = !!this.shownPage()?.querySelector('router-outlet');
      const { activeElement } = this.page.document;
      afterNextRender(() => (isHub || !activeElement?.isConnected) && this.focusOnLateTitle(), { injector });
    });
  }

  /** Called when a page has been created in the outlet, before its transition ends: it can get its route already. */
  routeActivated(component: unknown): void {
    const { activatedRoute } = this.outlet();
    this.activatedRoutes.update(component, activatedRoute);
    this.heading.set('');
    this.shownPage.set(undefined);
    this.pageName.set((activatedRoute.snapshot.data['pageId'] as string | undefined) ?? '');
  }

  stackEvent({ enteringView }: { enteringView?: { element?: HTMLElement } }): void {
    const page = enteringView?.element;
    if (!page) return;
    this.isOpening.set(false);
    this.shownPage.set(page);
    const hasToolbar = page.querySelector('pla-app-bar, ion-toolbar[color], zuv-nav-header') !== null;
    this.store.dispatch(hasToolbar ? PageWithToolbarEntered() : PageWithoutToolbarEntered());
    // Don't take the focus from a field in which the user is already typing.
    if (!page.querySelector('input:focus, textarea:focus')) this.focusOnNewPageTitle(page);
    this.completeInPageNavigation();
  }

  /** Moves the focus to the new page's title, so that screen readers continue there. */
  focusOnNewPageTitle(page: HTMLElement): void {
    const title = findTitle(page);
    if (!title) {
      const undrawn = page.querySelector<HTMLZuvNavHeaderElement>('zuv-nav-header:not(.hydrated)');
      void undrawn?.componentOnReady?.().then(() => this.focusOnLateTitle());
      return;
    }
    if (!isVisible(title)) return;
    if (title.closest('[inert]')) {
      // An overlay is still open, such as the loading spinner. When it closes, Ionic first returns the focus to where it was.
      const focusLater = () => setTimeout(() => page === this.shownPage() && this.focusOnNewPageTitle(page));
      return this.page.addEventListener('didDismiss', focusLater, { once: true });
    }
    title.tabIndex = 0;
    title.focus({ preventScroll: true });
    const hasFocus = title.matches(':focus');
    if (hasFocus && !this.platform.is('desktop')) title.setAttribute('style', 'outline: none');
  }

  /**
   * For titles that couldn't get the focus at first: the first page is hidden until the elements have their texts, and
   * on any page the header may render late. If the user has focused something else in the meantime, the focus stays
   * there.
   */
  protected focusOnLateTitle(): void {
    const { activeElement, body } = this.page.document;
    const isFree = !activeElement || activeElement === body || !isVisible(activeElement);
    const page = this.shownPage();
    if (page && isFree) this.focusOnNewPageTitle(page);
  }

  /** Tells the shell which page is open, so that the shell's back button returns here. */
  completeInPageNavigation(): void {
    const pageName = this.pageName();
    if (this.navigation.shouldBlockSendNavComplete || !this.runningInLumeno || !pageName) {
      this.navigation.shouldBlockSendNavComplete = false;
      return;
    }
    const { routeConfig, params } = this.outlet().activatedRoute.snapshot;
    const currentPath = routeConfig?.path ?? '';
    this.addresses.remember(`/${currentPath}`, this.page.location.hash.slice(1));
    const menu = {
      id: `tov.${pageName}`,
      type: 'WEB_CORDOVA',
      label: pageName,
      showToolbar: false,
      spa: Products.TOV,
      url: `${HOST_PAGE_URL}?inPageRedirect=${encodeURIComponent(currentPath)}`,
    };
    this.logger.info('inPageNavigation complete', { context: { menu, currentPath } });
    this.shellHistory.report(menu, params);
  }

  async checkWebViewCompatibility(): Promise<void> {
    const checker = this.page.plugins?.webViewChecker;
    if (!this.platform.is('android') || !checker) return;
    try {
      if (this.osVersion < 7) {
        const system = await checker.getAndroidWebViewPackageInfo?.();
        if (system) this.evaluateWebViewVersion(system, SYSTEM_LABEL);
        return;
      }
      const current = await checker.getCurrentWebViewPackageInfo?.();
      if (!current) return;
      if (current.packageName.includes('chrome')) this.evaluateWebViewVersion(current, 'Chrome WebView');
      else this.evaluateWebViewVersion(await checker.getAndroidWebViewPackageInfo(), SYSTEM_LABEL);
    } catch (error) {
      this.logErrorDeterminingWebViewVersion(error);
    }
  }

  evaluateWebViewVersion(packageInfo: WebViewPackage, label: string): void {
    this.store.dispatch(AppSetWebViewVersion(packageInfo));
    if (!(majorVersionOf(packageInfo) < FIRST_WITH_CSS_VARIABLES)) return;
    this.logger.warn(
      `AppComponent checkWebViewCompatibility(): ${label} is lower than the minimum version ${FIRST_WITH_CSS_VARIABLES} needed to support features such as CSS variables which our app needs to work properly. Asking the user to update to the latest version of their enabled WebView.`,
    );
    void this.showUpdateWebViewModal(packageInfo);
  }

  async showUpdateWebViewModal(packageInfo: WebViewPackage): Promise<void> {
    const { UpdateWebViewModalComponent } = await import('../update-web-view/update-web-view-modal.component');
    const modal = await this.modalController.create({
      component: UpdateWebViewModalComponent,
      componentProps: { packageInfo },
    });
    await modal.present();
  }

  logErrorDeterminingWebViewVersion(error: unknown): void {
    this.logger.error('AppComponent checkWebViewCompatibility(): Failed to determine webview version.', { error });
  }

  /**
   * Newer web views leave the lower part of the page blank when the keyboard closes. Changing the height forces a
   * redraw.
   */
  async resolveWebViewKeyboardIssues(): Promise<void> {
    const checker = this.page.plugins?.webViewChecker;
    if (!this.platform.is('android') || !checker) return;
    try {
      const packageInfo = await checker.getCurrentWebViewPackageInfo();
      if (packageInfo.packageName !== CHROME_PACKAGE) return;
      if (!(majorVersionOf(packageInfo) >= FIRST_WITHOUT_REFLOW)) return;
      this.logger.warn(
        `AppComponent resolveWebViewKeyboardIssues(): Device is using Chrome version ${packageInfo.versionName} Applying force reflow logic on keyboardWillHide() to prevent graphical issues when the keyboard is dismissed.`,
      );
      this.onWindow('keyboardWillHide', () => this.forceReflow());
    } catch (error) {
      this.logger.error(
        'AppComponent resolveWebViewKeyboardIssues(): Failed to determine webview version and apply reflow logic.',
        { error },
      );
    }
  }

  /** Some web views can't scroll a dialog's content while the keyboard is open until its `overflow` changes. */
  fixModalScrolling(): void {
    for (const content of this.page.document.querySelectorAll<HTMLElement>('.keyboard-open ion-modal ion-content')) {
      setTimeout(() => {
        const { overflow } = content.style;
        content.style.overflow = '-webkit-paged-y';
        setTimeout(() => (content.style.overflow = overflow));
      });
    }
  }

  private async watchPhone(): Promise<void> {
    const { classList } = this.page.document.body;
    this.onWindow('keyboardDidShow', () => {
      classList.add('keyboard-open');
      this.fixModalScrolling();
    });
    this.onWindow('keyboardDidHide', () => classList.remove('keyboard-open'));

    const { version } = await firstValueFrom(this.device.deviceDetails);
    this.osVersion = parseInt(version ?? '', 10);
    await Promise.all([this.checkWebViewCompatibility(), this.resolveWebViewKeyboardIssues()]);
  }

  private forceReflow(): void {
    const frame = this.page.document.querySelector('ion-app')?.parentElement?.parentElement;
    if (!frame) return;
    this.page.requestAnimationFrame(() => {
      frame.style.height = '99.9%';
      this.page.requestAnimationFrame(() => (frame.style.height = '100%'));
    });
  }

  private onWindow(type: string, react: (event: Event) => void): void {
    const subscription = fromEvent(this.page, type).subscribe(react);
    this.destroyRef.onDestroy(() => subscription.unsubscribe());
  }
}

const isVisible = (element: Element) =>
  element.getClientRects().length > 0 && getComputedStyle(element).visibility === 'visible';

/** NaN if the version has no dot. */
const majorVersionOf = ({ versionName }: WebViewPackage) =>
  versionName.includes('.') ? parseInt(versionName.split('.')[0], 10) : NaN;
