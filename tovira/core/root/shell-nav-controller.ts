import { Injectable, inject } from '@angular/core';
import { Router, type UrlTree } from '@angular/router';
import { appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { NavController, type NavigationOptions } from '@ionic/angular/nav-controller';
import { LumenoCommon } from '@shell/common';

/** Knows that inside the shell other products' pages may lie below the app's first one. */
@Injectable()
export class ShellNavController extends NavController {
  private readonly activeRoute = inject(Router);
  private readonly pages = inject(PagesService);
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly runningInLumeno = inject(runningInLumeno);

  /** Back buttons call this where no page of the app lies below theirs. */
  override async navigateBack(url: string | UrlTree | unknown[], options?: NavigationOptions): Promise<boolean> {
    const pageName = this.pages.getPageName(this.activeRoute.url);
    // The footer's pages clear the shell's page stack: below them lies nothing.
    const isFirst = pageName !== null && this.pages.getPageByPageName(pageName)?.isTab === true;
    if (!this.runningInLumeno || isFirst) return super.navigateBack(url, options);
    void LumenoCommon.NAV.back(this.page, this.sender);
    return true;
  }
}
