import { forceUpdate } from '@stencil/core';

/** Renders an element again when a page has changed its children or attributes. */
export function handleHostMutations(records: MutationRecord[], observer: MutationObserver, element: HTMLElement): void {
  if (!records.length || !element.isConnected) return;
  observer.takeRecords();
  forceUpdate(element);
}
