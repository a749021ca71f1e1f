/*
 * Listens for navigation actions and carries them out with the router, the browser's history and
 * Ionic's page stack. Some effects only translate an action into another one, which a second
 * effect here then handles. Most others go through `on`, which keeps them alive after errors, and
 * those that open a page by its id share `navigate`. The two effects for query parameters have
 * pipelines of their own, as they wait a moment first.
 */
import { Location } from '@angular/common';
import { inject, Injectable, InjectionToken } from '@angular/core';
import { Router, type UrlTree } from '@angular/router';
import { dismissAllOverlays } from '@bindings/open-overlays';
import { pageSession } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import * as Nav from '@frame/contracts/navigation.actions';
import type { NavigationOptions } from '@frame/contracts/navigation.actions';
import { REDIRECT_STATE_KEY } from '@frame/contracts/storage-keys';
import { NavController } from '@ionic/angular/nav-controller';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { concatMap, delay, firstValueFrom, map, of, tap, type Observable } from 'rxjs';
import { PagesService } from './pages.service';
import { fillRoute } from './route-segments';
import { SPLIT_VIEW_OUTLET } from './router-state';

/** Whether the device shows two pages side by side. Only an app with the outlet "split-view" provides it. */
export const isSplitViewSupported$ = new InjectionToken<Observable<boolean>>('isSplitViewSupported$', {
  providedIn: 'root',
  // One value is enough, since `navigate` reads only the first. With false, `inSplit` has no
  // effect and pages open in the primary outlet.
  factory: () => of(false),
});

type Intent = 'forward' | 'back' | 'root';

/** Waits until a navigation just before has changed the address, in milliseconds. */
const QUERY_PARAMS_DELAY = 10;

/** Carries out the navigation actions. */
@Injectable()
export class NavigationEffects {
  /**
   * These fields must stay above the effects: `createEffect` calls its function at once, and that
   * reads `this.actions` while the instance is still being built.
   */
  private readonly actions = inject(Actions);
  private readonly pages = inject(PagesService);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly pageStack = inject(NavController);
  private readonly splitViewSupported$ = inject(isSplitViewSupported$);
  private readonly logger = inject(LoggerService);
  private readonly session = inject(pageSession);

  readonly navBack$ = createEffect(() =>
    this.actions.pipe(
      ofType(Nav.NavBack),
      map(({ payload: { canGoBack, defaultHref } }) =>
        canGoBack ? Nav.NavHistoryBack() : Nav.NavExplicitBack({ defaultHref }),
      ),
    ),
  );

  /**
   * Unlike `navPopPage$`, this sets no direction for the page stack before going back.
   */
  readonly navHistoryBack$ = this.on(Nav.NavHistoryBack, 'navHistoryBack$', () => this.location.back());

  readonly navExplicitBack$ = this.on(Nav.NavExplicitBack, 'navExplicitBack$', ({ payload: { defaultHref } }) => {
    // Removes one leading slash, which is added again below: '/list' and 'list' both lead to
    // '/list'. A missing address and a lone '/' lead to '/home'.
    const route = (defaultHref ?? '').replace(/^\//, '') || 'home';
    // The direction applies to the navigation that follows, so it has to be set before that
    // starts.
    this.pageStack.setDirection('back', true);
    return this.router.navigateByUrl(this.router.parseUrl(`/${route}`));
  });

  readonly navSetRootPage$ = this.on(Nav.NavSetRootPage, 'navSetRootPage$', async action => {
    const { page, options } = action.payload;
    const route = this.pages.getRoute(page);
    if (route) return this.navigate(route, options, 'root');
    this.logger.error(`Navigation: Could not set root page, route not found for ${page}`, { context: action });
  });

  readonly navPushPage$ = this.on(Nav.NavPushPage, 'navPushPage$', async action => {
    const { page, options } = action.payload;
    const route = this.pages.getRoute(page);
    // The page's default parameters count only if the action has none. An empty object counts as
    // given, so it keeps the defaults out.
    const params = options?.params ?? this.pages.getQuicklinksDefaultParams(page) ?? undefined;
    if (route) return this.navigate(route, { ...options, params }, 'forward');
    this.logger.error(`Navigation: Could not push page, route not found for ${page}`, { context: action });
  });

  readonly navPopPage$ = this.on(Nav.NavPopPage, 'navPopPage$', () => {
    this.pageStack.setDirection('back', true);
    this.location.back();
  });

  readonly navPopToRoot$ = this.on(Nav.NavPopToRoot, 'navPopToRoot$', () =>
    this.navigate(this.pages.getRoute('HomePage') ?? 'home', { queryParams: null }, 'root'),
  );

  readonly navPopToLogin$ = this.on(Nav.NavPopToLogin, 'navPopToLogin$', () =>
    this.navigate(this.pages.getRoute('LoginPage') ?? 'login', { queryParams: null }, 'root'),
  );

  /**
   * Stores where to go after the sign-in before it emits the action for the login page, so the
   * state is already there when that page opens. If storing fails, a warning is logged and the
   * login page opens all the same.
   */
  readonly navPopToLoginRedirect$ = createEffect(() =>
    this.actions.pipe(
      ofType(Nav.NavPopToLoginRedirect),
      map(({ payload: { redirectState } }) => {
        const text = JSON.stringify(redirectState);
        try {
          this.session.setItem(REDIRECT_STATE_KEY, text);
        } catch (error) {
          this.logger.warn(`Error storing redirect state "${text}"`, { error });
        }
        return Nav.NavPopToLogin();
      }),
    ),
  );

  readonly navDismissAllOverlays$ = this.on(Nav.NavDismissAllOverlays, 'navDismissAllOverlays$', () => {
    // Don't wait: the next page may open while the overlays close.
    dismissAllOverlays();
  });

  /**
   * `concatMap` waits for each navigation to finish, because a new one would cancel the one in
   * progress and lose its parameters. The empty command list keeps the current path, and 'merge'
   * keeps the parameters that aren't named. The history entry is replaced unless `replaceUrl` is
   * explicitly false.
   */
  readonly navReplaceQueryParams$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Nav.NavReplaceQueryParams),
        delay(QUERY_PARAMS_DELAY),
        concatMap(({ payload: { queryParams, replaceUrl } }) =>
          this.router.navigate([], {
            queryParams,
            queryParamsHandling: 'merge',
            replaceUrl: replaceUrl !== false,
          }),
        ),
      ),
    { dispatch: false },
  );

  readonly navReplaceQueryParamsOutsideRouting$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Nav.NavReplaceQueryParamsOutsideRouting),
        delay(QUERY_PARAMS_DELAY),
        tap(({ payload: { queryParams, toDelete = [] } }) => {
          // For example, '/list?day=1&tab=2' with `day` set to 3 and `tab` in `toDelete` becomes
          // '/list?day=3'. Deleting comes last, so a name given in both is removed.
          const [path, query] = this.location.path().split('?');
          const changed = new URLSearchParams(query);
          for (const [name, value] of Object.entries(queryParams)) changed.set(name, String(value));
          for (const name of toDelete) changed.delete(name);
          // Leaves out an empty query, so that no lone '?' remains at the end.
          const address = [path, changed.toString()].filter(part => part).join('?');
          // Passes on the entry's existing state, which would otherwise be lost. The router keeps
          // its navigation id there, and needs it when the user comes back to this entry.
          this.location.replaceState(address, '', this.location.getState());
        }),
      ),
    { dispatch: false },
  );

  /** An effect without a dispatch, which goes on after errors. */
  private on<Type extends string, A extends Action<Type>>(
    creator: { type: Type } & ((...args: never[]) => A),
    name: string,
    act: (action: A) => unknown,
  ) {
    // Awaiting inside the `try` catches both a thrown error and a rejected promise. Neither
    // reaches the action stream, so the effect still handles the next action.
    const carryOut = async (action: A) => {
      try {
        await act(action);
      } catch (error) {
        const failure = JSON.stringify(error instanceof Error ? error.message : error);
        this.logger.error(`Navigation: Caught error in ${name} effect: ${failure}`, { error });
      }
    };
    // Actions aren't queued: a second one starts even if the first is still being carried out.
    return createEffect(
      () =>
        this.actions.pipe(
          ofType<A>(creator.type),
          tap(action => void carryOut(action)),
        ),
      { dispatch: false },
    );
  }

  private async navigate(route: string, options: NavigationOptions | undefined, intent: Intent): Promise<void> {
    // Read before the direction is set, so that nothing asynchronous comes between `setDirection`
    // and the start of the navigation.
    const splitViewSupported = await firstValueFrom(this.splitViewSupported$);
    const { params, below = [], queryParams, queryParamsHandling, replaceUrl, inSplit } = options ?? {};
    const segments = [...fillRoute(route, params), ...below];
    const query = { queryParams, queryParamsHandling };
    let target: UrlTree;
    if (inSplit && splitViewSupported) {
      this.pageStack.setDirection('root', false);
      // Names only the split-view outlet, so the page in the primary outlet stays open beside it.
      target = this.router.createUrlTree([{ outlets: { [SPLIT_VIEW_OUTLET]: segments } }], query);
    } else {
      this.pageStack.setDirection(intent, true);
      // Null closes the page in the split-view outlet, which would otherwise stay in the address
      // beside the new primary page.
      target = this.router.createUrlTree(['/', { outlets: { primary: segments, [SPLIT_VIEW_OUTLET]: null } }], query);
    }
    // A page in the split view always replaces the history entry, so Back doesn't step through the
    // pages shown there.
    await this.router.navigateByUrl(target, { replaceUrl: replaceUrl === true || (inSplit && splitViewSupported) });
  }
}
