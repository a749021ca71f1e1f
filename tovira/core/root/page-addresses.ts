import { Injectable, inject } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { pageSession, pageWindow } from '@frame/contracts';
import { filter } from 'rxjs';

interface OpenedPage {
  route: string;
  address: string;
}

const KEY = 'tov.openedPages';
const KEPT_PAGES = 50;
/** Matches queries with "eeid", "empId", "employeeId" and the like. */
const NAMES_EMPLOYEE = /[?&](eeid|\w*emp(loyee)?(id|name))=/i;

const pathOf = (address: string) => address.split('?')[0];

/**
 * The shell knows the app's pages only by their routes ("/person/:id", "/time-off") and asks for them when the user
 * goes back. This remembers their full URLs, even while another product's page is in the web view.
 */
@Injectable({ providedIn: 'root' })
export class PageAddresses {
  private readonly storage = inject(pageSession);
  private readonly page = inject(pageWindow);
  /** The page to which the user is going back, followed by those below it. */
  private wayBack: OpenedPage[] = [];

  constructor() {
    // A page's URL can change while it is open, for example when the user chooses another period.
    inject(Router)
      .events.pipe(
        filter(
          event =>
            event instanceof NavigationEnd ||
            (event instanceof NavigationStart && event.navigationTrigger === 'imperative'),
        ),
      )
      .subscribe(() => {
        const [open, ...below] = this.read();
        const address = this.page.location.hash.slice(1);
        if (open && pathOf(open.address) === pathOf(address)) this.write([{ ...open, address }, ...below]);
      });
  }

  /** Call this when a page has opened, or was open already. */
  remember(route: string, address: string): void {
    const pages = this.read();
    let below = pages[0] && pathOf(pages[0].address) === pathOf(address) ? pages.slice(1) : pages;
    if (this.wayBack[0]?.address === address) below = this.wayBack.slice(1);
    else if (pages[1]?.address === address) below = pages.slice(2);
    this.wayBack = [];
    this.write([{ route, address }, ...below]);
  }

  /**
   * The URL at which a route with parameters was last open. Other routes are returned unchanged, because the menu means
   * the user's own page.
   */
  addressOf(route: string): string {
    const opened = route.includes(':') && this.read().find(page => page.route === route);
    return opened ? opened.address : route;
  }

  /**
   * The URL to open for a route when the app starts. A user who comes back from another product finds their last search
   * again, but not another employee's page, because they may have chosen the route in the menu.
   */
  addressAtStart(route: string): string {
    const [last] = this.read();
    return last?.route === route && !NAMES_EMPLOYEE.test(last.address) ? last.address : this.addressOf(route);
  }

  /** The URL at which the route was open before the current page. */
  addressBefore(route: string): string {
    const below = this.read().slice(1);
    const index = below.findIndex(page => page.route === route);
    if (index < 0) return this.addressAtStart(route);
    this.wayBack = below.slice(index);
    return below[index].address;
  }

  forget(): void {
    this.storage.removeItem(KEY);
  }

  /** The most recent page comes first. */
  private read(): OpenedPage[] {
    return JSON.parse(this.storage.getItem(KEY) ?? '[]') as OpenedPage[];
  }

  private write(pages: OpenedPage[]): void {
    this.storage.setItem(KEY, JSON.stringify(pages.slice(0, KEPT_PAGES)));
  }
}
