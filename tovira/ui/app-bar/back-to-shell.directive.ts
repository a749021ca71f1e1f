import { Directive, ElementRef, Injector, inject } from '@angular/core';
import { Router } from '@angular/router';
import { appSenderName, pageWindow, runningInLumeno } from '@frame/contracts';
import { PagesService } from '@frame/navigation';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { LumenoCommon } from '@shell/common';

/** Below the first page that the shell has opened in the app may lie another product's: only the shell leads there. */
@Directive({ selector: 'ion-back-button' })
export class BackToShellDirective {
  private readonly injector = inject(Injector);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The button takes its name once, as it loads: too early for texts on their way, or for another language.
    const renaming = new MutationObserver(() => {
      const label = host.getAttribute('aria-label');
      if (label) host.shadowRoot?.querySelector('button')?.setAttribute('aria-label', label);
    });
    renaming.observe(host, { attributeFilter: ['aria-label'] });
    if (!inject(runningInLumeno)) return;
    // Ahead of the button's own listeners, which would open its default page.
    host.addEventListener('click', event => this.goBack(event), { capture: true });
  }

  private goBack(event: Event): void {
    if (!this.outlet || this.outlet.canGoBack() || isTabOpen(this.injector)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    void LumenoCommon.NAV.back(this.page, this.sender);
  }
}

/** The footer's pages clear the shell's page stack: below them lies nothing. */
export function isTabOpen(injector: Injector): boolean {
  const pages = injector.get(PagesService);
  const pageName = pages.getPageName(injector.get(Router).url);
  return pageName !== null && pages.getPageByPageName(pageName)?.isTab === true;
}
