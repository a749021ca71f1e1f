/** The engine's DOM library: `$(selector)` returns the element with the operation sets that were added to `$.fn`. */

export interface Found {
  element: HTMLElement;
}

export interface EngineWindow {
  $: ((selector: string) => Found) & { fn: Record<string, (this: Found, ...args: never[]) => unknown> };
  /** From the toolkit: creates an element with properties and children. */
  make<Tag extends keyof HTMLElementTagNameMap>(
    tag: Tag,
    properties?: object,
    ...children: (Node | string)[]
  ): HTMLElementTagNameMap[Tag];
}

const fn = {};
const find = (selector: string) => ({ ...fn, element: document.querySelector(selector) });
Object.assign(window, { $: Object.assign(find, { fn }) });
