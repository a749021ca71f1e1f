/** Adds views of the host's UI framework to overlays and removes them again. */
export interface FrameworkDelegate {
  attachViewToDom(
    container: HTMLElement,
    // Each framework has its own type for components.
    component: any,
    componentProps?: Record<string, unknown>,
    cssClasses?: string[],
  ): Promise<HTMLElement>;
  removeViewFromDom(container: HTMLElement | null, element: HTMLElement): Promise<void>;
}

/** A tag name, an element, or what the delegate understands. */
export type HostedComponent = string | HTMLElement | object | null | undefined;

/** Adds an overlay's component to the container, before the container's footer, and returns its element. */
export async function attachComponent(
  delegate: FrameworkDelegate | null | undefined,
  container: HTMLElement,
  component: HostedComponent,
  cssClasses?: string[] | null,
  componentProps?: Record<string, unknown> | null,
): Promise<HTMLElement> {
  if (delegate) {
    return delegate.attachViewToDom(container, component, componentProps ?? undefined, cssClasses ?? undefined);
  }
  if (typeof component !== 'string' && !(component instanceof HTMLElement)) {
    throw new Error('framework delegate is missing');
  }
  const element = typeof component === 'string' ? container.ownerDocument.createElement(component) : component;
  element.classList.add(...(cssClasses ?? []));
  Object.assign(element, componentProps);
  place(element, container);
  await whenReady(element);
  return element;
}

function place(element: HTMLElement, container: HTMLElement): void {
  const footer = container.querySelector('zuv-dialog-footer');
  if (footer && container.classList.contains('dialog-wrapper')) {
    const madeInCode = container.parentElement?.classList.contains('zuv-overlay-controller');
    if (madeInCode || !footer.classList.contains('dialog-text-footer')) {
      // Slotted content may bring its own footer.
      if (!element.contains(footer)) footer.before(element);
    } else {
      // The buttons below a text stay visible, however long it is.
      container.append(element);
      container.append(footer);
    }
    return;
  }
  const modalFooter = container.querySelector('[slot="modal-footer"]');
  // Don't move an element that is already in place: it would lose its scroll position and reload its frames.
  if (modalFooter && modalFooter.previousElementSibling !== element) modalFooter.before(element);
  else if (element.parentNode !== container) container.append(element);
}

/** Removes an overlay's component from the page. */
export async function detachComponent(
  delegate: FrameworkDelegate | null | undefined,
  element: HTMLElement | null | undefined,
): Promise<void> {
  if (!element) return;
  if (delegate) await delegate.removeViewFromDom(element.parentElement, element);
  else element.remove();
}

/** Where overlays made in code go. */
export function getOverlayHost(root: Document): HTMLElement {
  return root.querySelector<HTMLElement>('zuv-app') ?? root.body;
}

/** Resolves once an element of this library, or one like it, has rendered; at once for any other element. */
export async function whenReady(element: HTMLElement | null | undefined): Promise<void> {
  if (element && 'componentOnReady' in element) await (element as LoadingElement).componentOnReady();
}

interface LoadingElement extends HTMLElement {
  componentOnReady(): Promise<unknown>;
}

/** The lifecycle events that an overlay sends to the view inside it. */
type ViewEvent = 'zuvViewWillEnter' | 'zuvViewDidEnter' | 'zuvViewWillLeave' | 'zuvViewDidLeave';

export function sendViewEvent(hosted: HTMLElement | null | undefined, name: ViewEvent, detail: unknown): void {
  hosted?.dispatchEvent(new CustomEvent(name, { bubbles: true, cancelable: false, composed: false, detail }));
}
