/*
 * Adds an empty sheet with the right proportions for each page and draws it when it comes near the
 * visible area. `show` opens the document and draws page one, `arrivals` has the others drawn, and
 * `sizes` keeps the text layer in step with the displayed width. After `close`, an instance can't
 * be used again.
 */
import './promise-with-resolvers';
// The legacy build also supports older web views on phones.
import { PDFWorker, TextLayer, getDocument, type PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';

/** Sharp on a phone even when zoomed in, and far below the maximum canvas size. */
const CANVAS_WIDTH = 1600;

/** Renders the pages of a document into an element as they scroll into view. */
export class PdfPages {
  private readonly thread = new Worker(new URL('./pdf.worker', import.meta.url), { type: 'module' });
  /**
   * Settles once: a first message shows that the thread runs, while an error before it makes
   * `show` fall back to the main thread.
   */
  private readonly hasThread = new Promise<boolean>(resolve => {
    this.thread.onmessage = () => resolve(true);
    this.thread.onerror = () => resolve(false);
  });
  private worker?: PDFWorker;
  private readonly undrawn = new Map<Element, PDFPageProxy>();
  private readonly widths = new Map<Element, number>();
  private isClosed = false;

  private readonly sizes = new ResizeObserver(entries => {
    for (const { target, contentRect } of entries) {
      // A page 600 px wide at scale 1 but displayed 900 px wide gets the factor 1.5.
      (target as HTMLElement).style.setProperty(
        '--total-scale-factor',
        String(contentRect.width / this.widths.get(target)!),
      );
    }
  });

  /**
   * The margin of 100% starts drawing one screen ahead. Sheets remain observed after that, but
   * `draw` ignores those it has already taken.
   */
  private readonly arrivals = new IntersectionObserver(
    entries =>
      entries.forEach(({ target, isIntersecting }) => isIntersecting && this.draw(target).catch(this.onFailure)),
    { rootMargin: '100%' },
  );

  constructor(
    private readonly container: HTMLElement,
    private readonly onFailure: (error: unknown) => void,
  ) {}

  /** Resolves when the first page has been rendered. */
  async show(bytes: Uint8Array): Promise<void> {
    const hasThread = await this.hasThread;
    // If workers aren't supported, the library uses the same code on the main thread.
    if (!hasThread) await import('./pdf.worker');
    if (this.isClosed) return;
    this.worker = PDFWorker.create(hasThread ? { port: this.thread } : {});
    const pdf = await getDocument({ data: bytes, worker: this.worker }).promise;
    for (let number = 1; number <= pdf.numPages; number++) {
      const page = await pdf.getPage(number);
      // `close` may run during the wait; without this check, a sheet would be added to the
      // container after it was emptied.
      if (this.isClosed) return;
      const { width, height } = page.getViewport({ scale: 1 });
      const sheet = this.container.appendChild(document.createElement('div'));
      sheet.className = 'pdf-page';
      sheet.style.aspectRatio = `${width} / ${height}`;
      this.undrawn.set(sheet, page);
      this.widths.set(sheet, width);
      this.sizes.observe(sheet);
      if (number === 1) await this.draw(sheet);
      else this.arrivals.observe(sheet);
    }
  }

  close(): void {
    this.isClosed = true;
    this.sizes.disconnect();
    this.arrivals.disconnect();
    this.worker?.destroy();
    this.thread.terminate();
    this.container.replaceChildren();
  }

  private async draw(sheet: Element): Promise<void> {
    const page = this.undrawn.get(sheet);
    if (!page) return;
    // Removed before the first wait, so that a page that scrolls out and back in isn't drawn
    // twice.
    this.undrawn.delete(sheet);
    const natural = page.getViewport({ scale: 1 });
    // For a page 800 wide the scale is 1600 / 800 = 2. The text layer keeps the viewport at scale
    // 1, because the CSS factor set by `sizes` scales it.
    const viewport = page.getViewport({ scale: CANVAS_WIDTH / natural.width });
    const canvas = Object.assign(document.createElement('canvas'), {
      width: viewport.width,
      height: viewport.height,
      ariaHidden: 'true',
    });
    const text = Object.assign(document.createElement('div'), { className: 'pdf-text' });
    sheet.append(canvas, text);
    await page.render({ canvas, viewport }).promise;
    await new TextLayer({ textContentSource: page.streamTextContent(), container: text, viewport: natural }).render();
  }
}
