declare global {
  interface Window {
    addResizeListener(element: Element, listener: () => void): void;
  }
}

window.addResizeListener = (element, listener) => {
  // An observer also reports the size that it finds.
  let isFirst = true;
  new ResizeObserver(() => (isFirst ? (isFirst = false) : listener())).observe(element);
};

export {};
