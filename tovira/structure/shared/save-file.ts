import { DOCUMENT, inject } from '@angular/core';

/** Long enough for the browser to have begun the download. */
const KEEP_ADDRESS = 60_000;

/** Gives a function that saves a file as a download. The name includes its extension. */
export function injectSaveFile(): (content: Blob, fileName: string) => void {
  const document = inject(DOCUMENT);
  return (content, fileName) => {
    const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(content), download: fileName });
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), KEEP_ADDRESS);
  };
}
