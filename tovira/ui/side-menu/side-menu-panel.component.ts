import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { Component, booleanAttribute, input, output } from '@angular/core';
import { ZuvButton, ZuvDivider, ZuvIcon, ZuvListItem } from '@bindings/generated/elements';
import type { LocalizedString } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import type { Observable } from 'rxjs';
import { LocalizedStringPipe } from '../localized-string/localized-string.pipe';
import { PersonAvatarComponent, type AvatarEmployee } from '../person-avatar/person-avatar.component';

interface SideMenuItem {
  id: string;
  label: LocalizedString;
  icon?: string | null;
  /** Emits the child items of a group, or null for an item without children. */
  children$?: Observable<readonly SideMenuItem[] | null>;
  action?: () => unknown;
}

/** The content of a side menu: the signed-in user, a menu tree with up to three levels, and the system links. */
@Component({
  selector: 'pla-side-menu-panel',
  imports: [
    AsyncPipe,
    LocalizedStringPipe,
    NgTemplateOutlet,
    PersonAvatarComponent,
    TranslatePipe,
    ZuvButton,
    ZuvDivider,
    ZuvIcon,
    ZuvListItem,
  ],
  templateUrl: './side-menu-panel.component.html',
  styles: `
    :host {
      display: block;
      background: var(--zuv_sys_color_surface_light);
    }

    section {
      display: flex;
      align-items: center;
    }

    section zuv-list-item {
      flex: 1;
    }

    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }

    .group-header {
      margin: 0;
      padding: 12px var(--pla-gap) var(--zuv_ref_spacing_04);
      color: var(--pla-quiet);
      font-size: 0.875rem;
      font-weight: 600;
    }

    [role='group'] {
      padding-inline-start: var(--pla-gap);
    }
  `,
})
export class SideMenuPanelComponent {
  readonly myself = input<(AvatarEmployee & { fullName?: string | null; jobTitle?: string | null }) | null>();
  readonly menuItems = input<readonly SideMenuItem[] | null>();
  readonly systemLinks = input<readonly SideMenuItem[] | null>();
  readonly showCloseButton = input(false, { transform: booleanAttribute });
  /** The user has tapped their own name. */
  readonly gotoMyself = output();
  /** The user has tapped the close button or selected an item. */
  readonly closeMenu = output();

  protected choose(item: SideMenuItem): void {
    this.closeMenu.emit();
    item.action?.();
  }

  protected childrenOf(item: SideMenuItem, level: number) {
    return level < 3 ? item.children$ : null;
  }
}
