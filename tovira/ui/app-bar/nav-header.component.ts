/*
 * Adapts the design system's header to the app: inputs and injected services become signals, and
 * the template binds these to `zuv-nav-header`. `headerEmployee` looks up the record for
 * `employeeId`, which supplies the subtitle and turns the bar grey for a terminated employee.
 * Whether the router outlet has a page to go back to is read once, in `ngOnInit`, and that answer
 * serves both the back button's visibility and the `NavBack` action. The header's events lead to a
 * navigation, to closing the top modal or to opening the menu.
 */
import { Location } from '@angular/common';
import { Component, booleanAttribute, computed, inject, input, signal, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvNavHeader } from '@bindings/generated/elements';
import { NavBack, appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { ModalController } from '@frame/ui/overlays';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { Store } from '@ngrx/store';
import { LumenoCommon } from '@shell/common';
import { MenuService } from '../responsive/menu.service';
import { ActionButtonsComponent } from './action-buttons.component';
import type { AppBarActions } from './app-bar-action';
import { headerEmployee } from './header-employee';

/** The design system's header with back, close and menu buttons, an employee's name, and actions. */
@Component({
  selector: 'pla-nav-header',
  imports: [ActionButtonsComponent, ZuvNavHeader],
  template: `
    <zuv-nav-header
      [heading]="pageTitle() ?? undefined"
      [headerFor]="headerFor() ?? undefined"
      [subtitle]="employee.name() ?? undefined"
      [showBackButton]="shouldShowBackButton()"
      [showCloseButton]="true"
      [showMenuButton]="showMenuButton()"
      [isOverlay]="isOverlay()"
      [manualColor]="isOverlay()"
      (zuvNavBackButtonSelected)="backButtonClicked()"
      (zuvNavCloseButtonSelected)="dismissModal()"
      (zuvNavMenuButtonSelected)="menu.open()">
      @if (actions()?.length) {
        <pla-action-buttons slot="icons" [actions]="actions()" [inNavHeader]="true" />
      }
    </zuv-nav-header>
  `,
  styles: `
    :host {
      display: block;
    }

    :host(.dark-bar) {
      filter: grayscale(1);
    }
  `,
  host: { '[class.dark-bar]': 'employee.isTerminated()' },
})
export class NavHeaderComponent implements OnInit {
  /**
   * Null if no router outlet is above the header in the injector tree. `canGoBack` then stays
   * false, and only `defaultHref` can bring up the back button.
   */
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private readonly modals = inject(ModalController);
  private readonly store = inject(Store);
  private readonly location = inject(Location);
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly runningInLumeno = inject(runningInLumeno);
  protected readonly menu = inject(MenuService);
  private readonly isPersistentMenu = toSignal(this.menu.isPersistentMenu);
  private readonly canOpenMenu = toSignal(this.menu.canOpen);

  readonly pageTitle = input<string | null>();
  /** Id of the content that scrolls under the header. */
  readonly headerFor = input<string | null>(null);
  readonly defaultHref = input<string | null>(null);
  readonly hideMenuButton = input(false, { transform: booleanAttribute });
  readonly isOverlay = input(false, { transform: booleanAttribute });
  readonly actions = input<AppBarActions>();
  readonly employeeId = input<string | null | undefined>(null);

  private readonly canGoBack = signal(false);
  /**
   * Must stay a field below `employeeId`: it takes that input as its source and calls `inject`,
   * which works only in an injection context such as construction.
   */
  protected readonly employee = headerEmployee(this.employeeId);
  /**
   * Until the menu service has emitted, `canOpenMenu` is undefined and the button stays hidden.
   */
  protected readonly showMenuButton = computed(
    () => !!this.canOpenMenu() && !this.isPersistentMenu() && !this.hideMenuButton(),
  );
  /**
   * The query is cut off before comparing, so `/team?tab=2` counts as being on a `defaultHref` of
   * `/team`; without history, no back button is shown there.
   */
  protected readonly shouldShowBackButton = computed(
    () => this.canGoBack() || (!!this.defaultHref() && this.location.path().split('?')[0] !== this.defaultHref()),
  );

  ngOnInit(): void {
    this.canGoBack.set(!!this.outlet?.canGoBack());
  }

  protected backButtonClicked(): void {
    // Inside Lumeno the step back goes through `LumenoCommon`, and the store isn't involved.
    if (this.runningInLumeno) void LumenoCommon.NAV.back(this.page, this.sender);
    else this.store.dispatch(NavBack({ canGoBack: this.canGoBack(), defaultHref: this.defaultHref() }));
  }

  protected async dismissModal(): Promise<void> {
    // If no modal is open, `getTop` yields nothing to dismiss and the click has no effect.
    await (await this.modals.getTop())?.dismiss();
  }
}
