import { Directive, inject } from '@angular/core';
import { isAnythingOpen } from '@bindings/open-overlays';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

/**
 * On iPhones, users also go back by swiping from the left edge, and Ionic doesn't ask before a form is lost. So forms
 * can only be left by their close button. On the inner pages of a hub, the swipe would leave the whole hub.
 */
@Directive({ selector: 'ion-router-outlet' })
export class SwipeBackDirective {
  private readonly outlet = inject(IonRouterOutlet);

  constructor() {
    const { nativeEl } = this.outlet;
    if (nativeEl.mode !== 'ios') return;
    // Otherwise Ionic sets its handler later.
    this.outlet.swipeGesture = true;
    const handler = nativeEl.swipeHandler!;
    nativeEl.swipeHandler = {
      ...handler,
      canStart: () => !isAnythingOpen() && !this.isInsideHub() && handler.canStart(),
    };
    // Ionic can't finish a swipe without its animation, which reduced motion has turned off.
    const commit = nativeEl.commit.bind(nativeEl);
    nativeEl.commit = (entering, leaving, options) =>
      commit(entering, leaving, options?.progressAnimation ? { ...options, animated: true } : options);
  }

  private isInsideHub(): boolean {
    return !!this.outlet.activatedRoute.snapshot.firstChild?.url.length;
  }
}
