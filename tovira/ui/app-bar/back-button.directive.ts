import { Directive, ElementRef, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { isFormInUse, mayLeavePage } from '@bindings/open-overlays';
import { appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { LumenoCommon } from '@shell/common';

/** What Ionic's back button lacks: it asks before a form is lost, and leads back to other products' pages. */
@Directive({ selector: 'ion-back-button' })
export class BackButtonDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly runningInLumeno = inject(runningInLumeno);

  constructor() {
    const { host } = this;
    // The button reads its label only once, when it loads: too early if the texts are still loading or the language
    // changes later.
    const renaming = new MutationObserver(() => {
      const label = host.getAttribute('aria-label');
      if (label) host.shadowRoot?.querySelector('button')?.setAttribute('aria-label', label);
    });
    renaming.observe(host, { attributeFilter: ['aria-label'] });
    // Runs before the button's own listener, which would leave the page.
    host.addEventListener('click', event => this.interceptTap(event), { capture: true });
  }

  private interceptTap(event: Event): void {
    const goBack = isFormInUse() ? () => void this.askAndRepeat() : this.leadsToShell() && (() => this.backToShell());
    if (!goBack) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    goBack();
  }

  private async askAndRepeat(): Promise<void> {
    if (await mayLeavePage()) this.host.click();
  }

  /**
   * Before the first page that the shell opened in the app, there may be another product's page. Only the shell can go
   * back to it.
   */
  private leadsToShell(): boolean {
    return this.runningInLumeno && !!this.outlet && !this.outlet.canGoBack() && !isTabOpen(this.injector);
  }

  private backToShell(): void {
    void LumenoCommon.NAV.back(this.page, this.sender);
  }
}

/** Opening a page from the footer clears the shell's page stack, so there is no previous page. */
export function isTabOpen(injector: Injector): boolean {
  const pages = injector.get(PagesService);
  const pageName = pages.getPageName(injector.get(Router).url);
  return pageName !== null && pages.getPageByPageName(pageName)?.isTab === true;
}
