/*
 * Connects the side menu panel to the data of the menu and of the signed-in employee. The
 * observables become signals that the template hands to the panel, and the panel's events come
 * back as calls that navigate or close. The same component serves as a fixed column and as a
 * modal, with `isModal` telling the two apart.
 */
import { Component, Input, ViewEncapsulation, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ModalController } from '@frame/ui/overlays';
import { SideMenuPanelComponent } from '../../ui/side-menu/side-menu-panel.component';
import { MyselfDataService } from '../people/myself-data.service';
import { MyselfNavigationService } from '../people/profile-navigation';
import { AppMenuService } from './app-menu.service';

/** The app's menu in a plain browser: next to the page or, as a modal with the class "pla-app-menu", on top of it. */
@Component({
  selector: 'pla-app-menu',
  imports: [SideMenuPanelComponent],
  template: `
    <pla-side-menu-panel
      [myself]="myself()"
      [menuItems]="menuItems()"
      [systemLinks]="systemLinks()"
      [showCloseButton]="isModal"
      (gotoMyself)="gotoMyself()"
      (closeMenu)="close()" />
  `,
  styles: `
    pla-app-menu {
      display: block;
      padding-left: var(--ion-safe-area-left, 0px);
      overflow-y: auto;
      background: var(--zuv_sys_color_surface_light);
    }

    .pla-app-menu {
      --width: calc(min(20rem, 88vw) + var(--ion-safe-area-left, 0px));
      --height: 100%;
      --border-radius: 0;

      justify-content: flex-start;
    }

    @media (prefers-reduced-motion: no-preference) {
      .pla-app-menu::part(content) {
        animation: pla-app-menu-enters 0.2s ease-out;
      }
    }

    @keyframes pla-app-menu-enters {
      from {
        opacity: 0;
        transform: translateX(-2rem);
      }
    }
  `,
  // The modal is outside this component's element.
  encapsulation: ViewEncapsulation.None,
})
export class AppMenuComponent {
  private readonly modals = inject(ModalController);
  private readonly myselfNavigation = inject(MyselfNavigationService);
  private readonly menu = inject(AppMenuService);

  /**
   * Set by whoever creates the modal. It shows the close button and lets `close()` dismiss
   * something.
   */
  @Input() isModal = false;

  protected readonly myself = toSignal(inject(MyselfDataService).getMyself());
  /**
   * Undefined until the menu's first list arrives. `menu` has to be declared above, because field
   * initializers run in order.
   */
  protected readonly menuItems = toSignal(this.menu.roots$);
  protected readonly systemLinks = toSignal(this.menu.systemLinks$);

  /**
   * Closes first, so that a modal menu doesn't stay on top of the profile page.
   */
  protected gotoMyself(): void {
    this.close();
    this.myselfNavigation.gotoMyself();
  }

  protected close(): void {
    // Next to the page there is no modal of its own to dismiss, so the call does nothing.
    if (this.isModal) void this.modals.dismiss();
  }
}
