import { getOverlayHost, whenReady } from './hosted-view';

/** Makes overlays of one kind in code. */
interface OverlayController<E extends HTMLElement> {
  /** The same as `create`, but returns the overlay before its file has loaded. */
  add(options?: Partial<E>): E;
  /**
   * An overlay with these properties, rendered and in the document, still hidden. It leaves the page when it is
   * dismissed.
   */
  create(options?: Partial<E>): Promise<E>;
}

type ElementOf<Tag extends string> = Tag extends keyof HTMLElementTagNameMap ? HTMLElementTagNameMap[Tag] : HTMLElement;

function createController<Tag extends string>(tag: Tag): OverlayController<ElementOf<Tag>> {
  const add = (options?: Partial<ElementOf<Tag>>) => {
    const overlay = document.createElement(tag) as ElementOf<Tag>;
    overlay.classList.add('zuv-overlay-controller');
    Object.assign(overlay, options);
    getOverlayHost(document).append(overlay);
    return overlay;
  };
  return {
    add,
    async create(options) {
      const overlay = add(options);
      await whenReady(overlay);
      return overlay;
    },
  };
}

/** For opening an overlay without a user event. The focus returns to the target. */
export const openedFrom = (target: EventTarget | undefined) => ({ type: 'open', target }) as unknown as Event;

// For pages that open overlays in code.
export const dialogController = createController('zuv-dialog');
export const modalController = createController('zuv-modal');
export const snackbarController = createController('zuv-snackbar');
/** For lists beside the element that opened them: menus, selects, ranges of dates. */
export const popoverController = createController('zuv-interactive-popover');
