import type { EventEmitter } from '@stencil/core';
import { prefersReducedMotion } from '../../utils';
import { Animation } from './animation';
import { closeLayer, openLayer } from './layers';
import { getEscapeTarget } from './open-overlays';
import { PRESENTED } from './stacking';

/** The role with which an overlay closes when its backdrop is tapped. */
export const BACKDROP = 'backdrop';

export interface OverlayAnimationOptions {
  /** The element that the overlay opens from. */
  targetSource?: EventTarget | null;
  scrollingElementId?: string;
  position?: unknown;
  mobileBreakpoint?: unknown;
}

/** Builds an animation of an overlay. One that shows it adds the class `PRESENTED` at its end, one that hides it
 * removes it. */
export type AnimationBuilder = (
  AnimationClass: typeof Animation,
  baseElement: HTMLElement,
  options?: OverlayAnimationOptions | Event,
) => Promise<Animation>;

export interface DismissDetail {
  // Pages may pass data of any type.
  data?: any;
  role?: string;
}

/** What the manager uses of an overlay: the component's instance, not its element. */
export interface OverlayComponent {
  el: HTMLElement;
  presented: boolean;
  enterAnimation?: AnimationBuilder;
  leaveAnimation?: AnimationBuilder;
  /** Unless it is true, overlays open and close without animation. */
  animated?: boolean;
  /** The animation that is playing now. */
  animation?: Animation;
  position?: unknown;
  mobileBreakpoint?: unknown;
  /** Called by Escape and Back. */
  leave(): unknown;
  willPresent: EventEmitter<void>;
  didPresent: EventEmitter<void>;
  willDismiss: EventEmitter<DismissDetail>;
  didDismiss: EventEmitter<DismissDetail>;
}

const ALL_OVERLAYS = 'zuv-dialog,zuv-modal,zuv-interactive-popover,zuv-popover';
const MARKED_OVERLAYS = ['zuv-dialog', 'zuv-modal', 'zuv-interactive-popover'];

/** The overlays that are shown, in the order of the document. */
export function getPresentedOverlays(root: Document, selector = ALL_OVERLAYS): HTMLElement[] {
  return Array.from(root.querySelectorAll<HTMLElement & { overlayIndex?: number | null }>(selector)).filter(overlay => {
    if (MARKED_OVERLAYS.includes(overlay.localName) && !overlay.classList.contains(PRESENTED)) return false;
    return overlay.overlayIndex !== undefined && (overlay.overlayIndex ?? 0) >= 0;
  });
}

/**
 * The last presented overlay of a tag (or of all), or the first one with the id. For pages that look for an overlay
 * that they didn't open.
 */
export function getOverlay(root: Document, tag?: string, id?: string): HTMLElement | undefined {
  const overlays = getPresentedOverlays(root, tag);
  return id === undefined ? overlays[overlays.length - 1] : overlays.find(overlay => overlay.id === id);
}

/** Whether an Escape is meant for the page itself, as no overlay was open when the key went down. */
export function isEscapeForPage(event: KeyboardEvent): boolean {
  return !getEscapeTarget(event);
}

/** Shows an overlay. Everything except the animation has happened when this returns. */
export async function presentOverlay(
  overlay: OverlayComponent,
  defaultEnterAnimation: AnimationBuilder,
  targetSource?: EventTarget | null,
  scrollingElementId?: string,
): Promise<void> {
  // Its content may have loaded after the page has removed it.
  if (overlay.presented || !overlay.el.isConnected) return;
  overlay.presented = true;
  overlay.el.classList.add(PRESENTED);
  openLayer(overlay.el, () => overlay.leave());
  overlay.willPresent.emit();
  const { position, mobileBreakpoint } = overlay;
  const completed = await runOverlayAnimation(overlay, overlay.enterAnimation ?? defaultEnterAnimation, overlay.el, {
    targetSource,
    scrollingElementId,
    position,
    mobileBreakpoint,
  });
  if (completed) overlay.didPresent.emit();
}

/** Hides an overlay, and removes it from the page unless it is to be kept. Returns false if it was not presented. */
export async function dismissOverlay(
  overlay: OverlayComponent,
  data: unknown,
  role: string | undefined,
  defaultLeaveAnimation: AnimationBuilder,
  animationOptions?: OverlayAnimationOptions | Event,
  keepElement = false,
): Promise<boolean> {
  if (!overlay.presented) return false;
  overlay.presented = false;
  try {
    overlay.willDismiss.emit({ data, role });
    closeLayer(overlay.el);
    const leave = overlay.leaveAnimation ?? defaultLeaveAnimation;
    await runOverlayAnimation(overlay, leave, overlay.el, animationOptions);
    overlay.didDismiss.emit({ data, role });
  } catch (error) {
    console.error(error);
  }
  // The leave animation does this when it plays to its end; else the overlay would count as shown for ever.
  if (!overlay.presented) overlay.el.classList.remove(PRESENTED);
  if (!keepElement) overlay.el.remove();
  return true;
}

/** The run of an overlay's animation that may still begin or is playing. */
const runs = new WeakMap<OverlayComponent, object>();

/** Plays an animation. True when it played to its end; false when it was stopped, or stopped another one instead. */
export async function runOverlayAnimation(
  overlay: OverlayComponent,
  builder: AnimationBuilder,
  baseElement: HTMLElement,
  options?: OverlayAnimationOptions | Event,
): Promise<boolean> {
  if (runs.has(overlay) || overlay.animation) {
    overlay.animation?.destroy();
    if (overlay.el.localName !== 'zuv-tooltip') {
      overlay.animation = undefined;
      runs.delete(overlay);
      return false;
    }
  }
  const run = {};
  runs.set(overlay, run);
  try {
    baseElement.classList.remove('overlay-hidden');
    const root = (baseElement.shadowRoot ?? overlay.el) as HTMLElement;
    // Parts that the overlay only renders while it is shown, such as its backdrop, exist from the next frame on.
    await nextFrame();
    const animation = await builder(Animation, root, options);
    // The overlay was closed before the animation started: don't show it again.
    if (runs.get(overlay) !== run) return false;
    overlay.animation = animation;
    if (overlay.animated !== true || prefersReducedMotion()) animation.duration(0);
    await animation.playAsync();
    const { hasCompleted } = animation;
    animation.destroy();
    if (overlay.animation === animation) overlay.animation = undefined;
    return hasCompleted;
  } finally {
    if (runs.get(overlay) === run) runs.delete(overlay);
  }
}

/** Waits for the next frame. A hidden web view draws none, but a slow one must not be mistaken for hidden. */
function nextFrame(): Promise<void> {
  return new Promise(resolve => {
    requestAnimationFrame(() => resolve());
    setTimeout(resolve, document.hidden ? 50 : 1000);
  });
}

/** The detail of the element's own next event of that name; events from inside it do not count. */
export function eventToPromise<T>(element: HTMLElement, eventName: string): Promise<T> {
  return new Promise(resolve => {
    const take = (event: Event) => {
      if (event.target !== element) return;
      element.removeEventListener(eventName, take);
      resolve((event as CustomEvent<T>).detail);
    };
    element.addEventListener(eventName, take);
  });
}
