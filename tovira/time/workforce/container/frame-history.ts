import { BehaviorSubject } from 'rxjs';
import { EMBEDDED_PARAMETER, LAYER_WITHOUT_URL } from '../workforce-frame-api';

/** Which way the user has gone inside the frame, for the app's back button and for a reload. */
export class FrameHistory {
  /** The route that the frame shows. */
  readonly currentRoute$ = new BehaviorSubject('');
  /** What the frame has opened since its first route, oldest first: URLs, and layers that have none. */
  readonly stack$ = new BehaviorSubject<string[]>([]);
  private startRoute = '';
  /** The frame has closed the last layer, which stays in the history until the next step. */
  private isLayerClosed = false;

  /** Where the frame must go back to; an empty text stands for its first route. */
  get previous(): string {
    return this.stack$.value.at(-2) ?? '';
  }

  startAt(route: string): void {
    this.startRoute = route;
    this.isLayerClosed = false;
    this.stack$.next([]);
    this.currentRoute$.next(route);
  }

  push(url: string): void {
    this.forgetClosedLayer();
    this.set([...this.stack$.value, url]);
  }

  /**
   * Call this when the frame has gone back.
   *
   * @param stack the history at the time when the frame was asked to go back
   * @param isFullBackNavigation whether the frame keeps track of layers without a URL itself
   */
  pop(stack: string[], isFullBackNavigation: boolean): void {
    this.isLayerClosed = isFullBackNavigation && stack.at(-1) === LAYER_WITHOUT_URL;
    if (stack.length && !this.isLayerClosed) this.set(stack.slice(0, -1));
  }

  /** Call this before going back once more: otherwise, the same layer would be closed again and again. */
  forgetClosedLayer(): void {
    if (this.isLayerClosed) this.set(this.stack$.value.slice(0, -1));
    this.isLayerClosed = false;
  }

  private set(stack: string[]): void {
    this.stack$.next(stack);
    this.currentRoute$.next(stack.filter(url => url !== LAYER_WITHOUT_URL).at(-1) ?? this.startRoute);
  }
}

/** The address that makes the product show a route as part of the app. */
export function embeddedAddress(route: string, origin: string): URL {
  const address = new URL(route, origin);
  if (address.origin !== origin) throw new Error('The route leads out of the workforce product.');
  address.searchParams.set(EMBEDDED_PARAMETER, 'true');
  return address;
}
