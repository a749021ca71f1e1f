// Safari has this function only since iOS 17.4, and even the legacy build of the PDF library (pdfjs-dist 6) needs it.
// Import this file before the library, in the page and in its worker.
if (!('withResolvers' in Promise)) {
  Object.defineProperty(Promise, 'withResolvers', {
    configurable: true,
    writable: true,
    value: function <Value>(this: PromiseConstructor) {
      let resolve!: (value: Value | PromiseLike<Value>) => void;
      let reject!: (reason?: unknown) => void;
      const promise = new this<Value>((resolved, rejected) => {
        resolve = resolved;
        reject = rejected;
      });
      return { promise, resolve, reject };
    },
  });
}

export {};
