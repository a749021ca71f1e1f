declare global {
  interface Window {
    addResizeListener(element: Element, listener: () => void): void;
  }
}

window.addResizeListener = (element, listener) => {
  // A `ResizeObserver` also fires once when it starts.
  let isFirst = true;
  new ResizeObserver(() => (isFirst ? (isFirst = false) : listener())).observe(element);
};

export {};
