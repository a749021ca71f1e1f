import { Directive, ElementRef, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { LumenoCommon } from '@shell/common';

/**
 * Before the first page that the shell opened in the app, there may be another product's page. Only the shell can go
 * back to it.
 */
@Directive({ selector: 'ion-back-button' })
export class BackToShellDirective {
  private readonly injector = inject(Injector);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The button reads its label only once, when it loads: too early if the texts are still loading or the language
    // changes later.
    const renaming = new MutationObserver(() => {
      const label = host.getAttribute('aria-label');
      if (label) host.shadowRoot?.querySelector('button')?.setAttribute('aria-label', label);
    });
    renaming.observe(host, { attributeFilter: ['aria-label'] });
    if (!inject(runningInLumeno)) return;
    // Runs before the button's own listener, which would open its default page.
    host.addEventListener('click', event => this.goBack(event), { capture: true });
  }

  private goBack(event: Event): void {
    if (!this.outlet || this.outlet.canGoBack() || isTabOpen(this.injector)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    void LumenoCommon.NAV.back(this.page, this.sender);
  }
}

/** Opening a page from the footer clears the shell's page stack, so there is no previous page. */
export function isTabOpen(injector: Injector): boolean {
  const pages = injector.get(PagesService);
  const pageName = pages.getPageName(injector.get(Router).url);
  return pageName !== null && pages.getPageByPageName(pageName)?.isTab === true;
}
