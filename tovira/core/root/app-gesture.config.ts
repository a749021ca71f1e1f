type Hammer = typeof import('hammerjs');

/** Configures the gesture library for an element. @public */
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
