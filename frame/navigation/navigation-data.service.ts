import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import * as Nav from '@frame/contracts/navigation.actions';
import type { NavigationOptions, RedirectState } from '@frame/contracts/navigation.actions';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { map, type Observable } from 'rxjs';
import { navigationFeature } from './navigation.slice';
import type { CheckedPageId } from './page-registry';
import { PagesService } from './pages.service';

/** Navigation for screens and effects, always by page id instead of an address. */
@Injectable({ providedIn: 'root' })
export class NavigationDataService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly pages = inject(PagesService);

  /** Set it to true to not report the next navigation to the shell. */
  shouldBlockSendNavComplete = false;

  forward<Id extends string>(page: CheckedPageId<Id>, options?: NavigationOptions): void {
    this.store.dispatch(Nav.NavPushPage({ page, options }));
  }

  back(): void {
    this.store.dispatch(Nav.NavPopPage());
  }

  /** Opens this address, or the home page, with the animation of going back. @public */
  explicitBack(defaultHref?: string | null): void {
    this.store.dispatch(Nav.NavExplicitBack({ defaultHref }));
  }

  home(): void {
    this.store.dispatch(Nav.NavPopToRoot());
  }

  /** Another name for `home`. @public */
  popToRoot(): void {
    this.store.dispatch(Nav.NavPopToRoot());
  }

  setRootPage<Id extends string>(page: CheckedPageId<Id>, options: NavigationOptions = {}): void {
    this.store.dispatch(Nav.NavSetRootPage({ page, options }));
  }

  /** Opens the login page. @public */
  popToLogin(): void {
    this.store.dispatch(Nav.NavPopToLogin());
  }

  /** Opens the login page, and the given page after the sign-in. @public */
  popToLoginRedirect(redirectState: RedirectState): void {
    this.store.dispatch(Nav.NavPopToLoginRedirect({ redirectState }));
  }

  /** Without the router, only the address changes. */
  replaceQueryParams(queryParams: Params, throughRouter = true): void {
    this.store.dispatch(
      throughRouter
        ? Nav.NavReplaceQueryParams({ queryParams })
        : Nav.NavReplaceQueryParamsOutsideRouting({ queryParams }),
    );
  }

  /** Emits the id of each page that `forward` opens. @public */
  onPagePushed(): Observable<string> {
    return this.actions.pipe(
      ofType(Nav.NavPushPage),
      map(({ payload }) => payload.page),
    );
  }

  /** The action that opens the home page. @public */
  createNavPopToRootAction() {
    return Nav.NavPopToRoot();
  }

  /** The action that opens the login page. @public */
  createNavPopToLoginAction() {
    return Nav.NavPopToLogin();
  }

  /** The action that closes all overlays. @public */
  createNavDismissAllOverlaysAction() {
    return Nav.NavDismissAllOverlays();
  }

  getRoute<Id extends string>(page: CheckedPageId<Id>): string | null {
    return this.pages.getRoute(page);
  }

  /** The id of the page where the app begins. @public */
  getRootPage(): string {
    return 'HomePage';
  }

  ready(): void {
    this.store.dispatch(Nav.NavigationReady());
  }

  isReady(): Observable<boolean> {
    return this.store.select(navigationFeature.selectIsReady);
  }
}
