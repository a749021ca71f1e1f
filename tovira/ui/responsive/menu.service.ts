import { Injectable, Injector, inject } from '@angular/core';
import { AppShellMenuOpened, appSenderName, isLoggedIn$, pageWindow, runningInLumeno } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { LumenoCommon } from '@shell/common';
import { combineLatest, distinctUntilChanged, map, of } from 'rxjs';
import { Breakpoints, ResponsiveService } from './responsive.service';

/** Opens the app's menu for headers. Inside the shell, that is the shell's drawer. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  private readonly injector = inject(Injector);
  private readonly runningInLumeno = inject(runningInLumeno);

  /** Whether the window is wide enough for the menu to stay open next to the page. */
  readonly isPersistentMenu = inject(ResponsiveService).breakpoint.pipe(
    map(breakpoint => !!breakpoint && Breakpoints[breakpoint] > Breakpoints.XXL),
    distinctUntilChanged(),
  );

  /** Whether there is a menu that a header's button can open. */
  readonly canOpen = this.runningInLumeno
    ? of(true)
    : combineLatest([inject(isLoggedIn$), this.isPersistentMenu]).pipe(
        map(([isLoggedIn, isPersistent]) => isLoggedIn && !isPersistent),
      );

  open(): void {
    if (!this.runningInLumeno) return this.injector.get(Store).dispatch(AppShellMenuOpened());
    void LumenoCommon.UI.toggleNav(this.injector.get(pageWindow), this.injector.get(appSenderName));
  }
}
