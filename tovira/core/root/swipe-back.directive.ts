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
  private swipe?: AbortController;

  constructor() {
    const { nativeEl } = this.outlet;
    if (nativeEl.mode !== 'ios') return;
    // Otherwise Ionic sets its handler later.
    this.outlet.swipeGesture = true;
    const handler = nativeEl.swipeHandler!;
    nativeEl.swipeHandler = {
      ...handler,
      canStart: () => {
        if (isAnythingOpen() || this.isInsideHub()) return false;
        if (!this.hasFrameSteps() && handler.canStart()) return true;
        this.pressArrowAfterSwipe();
        return false;
      },
    };
    // Ionic can't finish a swipe without its animation, which reduced motion has turned off.
    const commit = nativeEl.commit.bind(nativeEl);
    nativeEl.commit = (entering, leaving, options) =>
      commit(entering, leaving, options?.progressAnimation ? { ...options, animated: true } : options);
  }

  private isInsideHub(): boolean {
    return !!this.outlet.activatedRoute.snapshot.firstChild?.url.length;
  }

  /** Whether the arrow leads to the page before in a frame. */
  private hasFrameSteps(): boolean {
    return !!this.outlet.nativeEl.querySelector('.ion-page:not(.ion-page-hidden) [data-frame-steps]');
  }

  /**
   * After a reload, there is no page below for Ionic to slide in. Then the swipe does what the arrow in the app bar does.
   */
  private pressArrowAfterSwipe(): void {
    this.swipe?.abort();
    const swipe = (this.swipe = new AbortController());
    const end = (event: TouchEvent | MouseEvent) => {
      swipe.abort();
      const { clientX } = 'changedTouches' in event ? event.changedTouches[0] : event;
      if (clientX < innerWidth / 3) return;
      const arrow = ':is(ion-back-button, [id^=nav-back-button])';
      this.outlet.nativeEl.querySelector<HTMLElement>(`.ion-page:not(.ion-page-hidden) ${arrow}`)?.click();
    };
    for (const type of ['touchend', 'mouseup'] as const)
      document.addEventListener(type, end, { capture: true, signal: swipe.signal });
  }
}
