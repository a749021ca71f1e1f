import { DOCUMENT, Injectable, inject } from '@angular/core';
import { EVENT_MANAGER_PLUGINS, EventManagerPlugin } from '@angular/platform-browser';

type Hammer = typeof import('hammerjs');

const GESTURE = /^(pan|pinch)(start|move|end|cancel|left|right|up|down|in|out)?$/;

/** Configures the gesture library. */
export class AppGestureConfig {
  /** Options by gesture name. */
  readonly overrides: Record<string, RecognizerOptions> = {};

  constructor(private readonly hammer: Hammer) {}

  buildHammer(element: HTMLElement): HammerManager {
    // The page under the element can still be scrolled.
    const options = element.hasAttribute('data-gesture-enable-scroll') ? { touchAction: 'pan-x pan-y' } : {};
    const recogniser = new this.hammer(element, options);
    recogniser.get('pinch').set({ enable: true });
    for (const [gesture, settings] of Object.entries(this.overrides)) recogniser.get(gesture).set(settings);
    return recogniser;
  }
}

/** Lets templates listen to gestures: `(pinchmove)="..."`. The gesture library is loaded with the first listener. */
@Injectable()
export class GestureEventsPlugin extends EventManagerPlugin {
  constructor() {
    super(inject(DOCUMENT));
  }

  override supports(eventName: string): boolean {
    return GESTURE.test(eventName);
  }

  override addEventListener(element: HTMLElement, eventName: string, handler: (event: HammerInput) => void) {
    let recogniser: HammerManager | undefined;
    let isRemoved = false;
    void import('hammerjs').then(({ default: hammer }) => {
      if (isRemoved) return;
      recogniser = new AppGestureConfig(hammer).buildHammer(element);
      recogniser.on(eventName, handler);
    });
    return () => {
      isRemoved = true;
      recogniser?.destroy();
    };
  }
}

export const provideGestures = () => ({ provide: EVENT_MANAGER_PLUGINS, useClass: GestureEventsPlugin, multi: true });
