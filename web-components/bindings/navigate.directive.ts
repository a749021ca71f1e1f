import { Directive, HostListener, inject } from '@angular/core';
import { Router } from '@angular/router';

interface LinkedMenuItem {
  attributes?: { routerLink?: string };
}

/** Lets a navigation menu of the library open the app's own pages. For apps with their menu in the page. */
@Directive({ selector: '[zuvNavigate]' })
export class ZuvNavigateDirective {
  private readonly router = inject(Router, { optional: true });

  @HostListener('zuvMenuItemWithLinkClicked', ['$event'])
  protected followLink(event: Event): void {
    this.handleMenuItemWithLinkClick((event as CustomEvent<LinkedMenuItem>).detail);
  }

  /** An entry may lead to an outside address instead, which the menu follows by itself. */
  handleMenuItemWithLinkClick(item: LinkedMenuItem): void {
    const address = item.attributes?.routerLink;
    if (address) void this.router?.navigateByUrl(address);
  }
}
