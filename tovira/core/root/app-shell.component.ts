/*
 * Lays out the frame around the pages and keeps two parts of it in step with the store. One effect
 * fills or empties the place for the offline message, and the other opens the menu as a modal when
 * the store says that it is open. Closing the modal is reported back to the store by an action, so
 * the open state lives there and not in this component. Sign-in and the surrounding shell decide
 * whether the tab bar is shown.
 */
import {
  Component,
  DOCUMENT,
  ElementRef,
  InjectionToken,
  ViewContainerRef,
  effect,
  inject,
  input,
  viewChild,
  type Type,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { isLoggedIn$, runningInLumeno } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonApp } from '@ionic/angular/ion-app';
import { Platform } from '@ionic/angular/platform';
import { Store } from '@ngrx/store';
import { MenuService } from '../../ui/responsive/menu.service';
import { PendoService } from '../analytics/pendo.service';
import { AppMenuComponent } from '../menu/app-menu.component';
import { AppShellMenuClosed } from '../state/app.actions';
import { getIsOffline, getIsReady } from '../state/app.reducer';
import { getMenuOpen } from '../state/core.slice';
import { LoadingPage } from './loading.page';
import { hideHeadersSideways } from './sideways-headers';
import { NoInternetComponent } from './no-internet.component';
import { OutdatedComponent } from './outdated.component';
import { TabBarComponent } from './tab-bar.component';

/** Returns the component that says that there is no network, if an app has its own. */
export const DYNAMIC_BANNER_CONTENT_HANDLER = new InjectionToken<() => Type<unknown>>('DYNAMIC_BANNER_CONTENT_HANDLER');

/** Everything around the pages: the tab bar, the menu, and messages about the app as a whole. */
@Component({
  selector: 'pla-app-shell',
  imports: [AppMenuComponent, IonApp, LoadingPage, OutdatedComponent, TabBarComponent],
  templateUrl: './app-shell.component.html',
  styleUrl: './app-shell.component.css',
})
export class AppShellComponent {
  /** Whether two pages are shown side by side. */
  readonly isSplit = input(false);
  /** Whether the first page is still loading. */
  readonly isOpening = input(false);

  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly runningInLumeno = inject(runningInLumeno);
  /**
   * Optional: without a provider this is null, and the standard offline message is used.
   */
  private readonly bannerContent = inject(DYNAMIC_BANNER_CONTENT_HANDLER, { optional: true });
  private readonly modals = inject(ModalController);
  private readonly isMenuOpen = this.store.selectSignal(getMenuOpen);
  private readonly isOffline = this.store.selectSignal(getIsOffline);

  protected readonly isDesktop = inject(Platform).is('desktop');
  protected readonly isReady = this.store.selectSignal(getIsReady);
  /**
   * Undefined until the stream has given its first value, which is why the tab bar's check
   * compares with true.
   */
  protected readonly isLoggedIn = toSignal(inject(isLoggedIn$));
  protected readonly lastError = inject(PendoService).lastError;
  /** Inside the shell, the shell's footer has the tabs. */
  protected readonly hasTabBar = () => !this.runningInLumeno && this.isLoggedIn() === true;

  protected readonly isMenuPersistent = toSignal(inject(MenuService).isPersistentMenu);

  /** Holds the last error, so that error tracking can read it from the page. @public */
  readonly errorTrackingElement = viewChild.required<ElementRef<HTMLElement>>('appErrorGhostContainer');
  /**
   * Read as a container, so that a component chosen at run time can be created at this place in
   * the template.
   */
  private readonly noInternetContent = viewChild.required('appShellNoInternetDynamicContentHandler', {
    read: ViewContainerRef,
  });

  constructor() {
    hideHeadersSideways(inject(DOCUMENT));
    effect(() => {
      const content = this.noInternetContent();
      // Clears first in both cases: going online removes the message, and a repeated run can't put
      // a second one beside it.
      content.clear();
      if (this.isOffline()) content.createComponent(this.bannerContent?.() ?? NoInternetComponent);
    });
    // Runs again only when the selected value changes, so the store has to go back to false before
    // the menu can be opened another time.
    effect(() => {
      if (this.isMenuOpen()) void this.showMenu();
    });
  }

  private async showMenu(): Promise<void> {
    try {
      const menu = await import('../menu/app-menu.component');
      const modal = await this.modals.create({
        component: menu.AppMenuComponent,
        componentProps: { isModal: true },
        cssClass: 'pla-app-menu',
        animated: false,
        htmlAttributes: { 'aria-label': this.translation.instant('mobile.navigation.menu') },
      });
      await modal.present();
      // Waits until the modal starts to close, not until it has gone.
      await modal.onWillDismiss();
    } finally {
      // Also reached if the menu can't be loaded or displayed. Otherwise the store would never
      // hear that it is closed.
      this.store.dispatch(AppShellMenuClosed());
    }
  }
}
