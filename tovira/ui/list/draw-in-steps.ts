import {
  Component,
  DestroyRef,
  Directive,
  ElementRef,
  Injectable,
  TemplateRef,
  ViewContainerRef,
  inject,
  input,
  signal,
  type ComponentRef,
  type OnChanges,
  type Signal,
} from '@angular/core';

/** How many rows are drawn at once when a list appears: more than fit on a phone's screen. */
const AT_ONCE = 30;
/** How long a step should keep the page busy, in milliseconds. */
const STEP_TIME = 80;
const [MIN_PER_STEP, MAX_PER_STEP] = [10, 100];

interface WaitingRow {
  number: number;
  element: HTMLElement;
  draw: () => void;
}

/** Resolves after the browser has painted, so that it can handle taps and scrolling between two steps. */
const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)));

/** Decides when each row of a long list is drawn: first those on the screen, then those below, then the rest. */
@Injectable({ providedIn: 'root' })
export class DrawingSteps {
  private readonly waiting = new Set<WaitingRow>();
  /** Those that have come since the last step. */
  private added: HTMLElement[] = [];
  private count = 0;
  private free = AT_ONCE;
  /** The number of the row with which the next step begins. */
  private from = 0;
  private isDrawing = false;
  private readonly arrivals =
    typeof IntersectionObserver === 'undefined'
      ? undefined
      : new IntersectionObserver(entries => {
          const visible = new Set(entries.filter(({ isIntersecting }) => isIntersecting).map(({ target }) => target));
          const first = [...this.waiting].find(({ element }) => visible.has(element));
          if (!first) return;
          this.from = first.number;
          void this.drawRest();
        });

  /** Whether a row can be drawn right now, because only a few others have been in the same moment. */
  mayDrawNow(): boolean {
    if (this.free === AT_ONCE) setTimeout(() => (this.free = AT_ONCE));
    this.free = Math.max(this.free - 1, -1);
    return this.free >= 0;
  }

  /** Calls `draw` when it is the row's turn. Returns a function that takes the row out of the queue. */
  wait(element: HTMLElement, draw: () => void): () => void {
    const row = { number: this.count++, element, draw };
    this.waiting.add(row);
    this.added.push(element);
    this.arrivals?.observe(element);
    void this.drawRest();
    return () => this.remove(row);
  }

  private remove(row: WaitingRow): void {
    this.waiting.delete(row);
    this.arrivals?.unobserve(row.element);
  }

  private async drawRest(): Promise<void> {
    if (this.isDrawing) return;
    this.isDrawing = true;
    let size = MIN_PER_STEP;
    await painted();
    try {
      for (;;) {
        await fitIn(this.added.splice(0));
        const rows = this.next(size);
        if (!rows.length) return;
        const start = performance.now();
        for (const row of rows) {
          this.remove(row);
          row.draw();
        }
        await painted();
        const time = performance.now() - start;
        size = Math.min(Math.max(Math.round((rows.length * STEP_TIME) / time), MIN_PER_STEP), MAX_PER_STEP);
      }
    } finally {
      this.isDrawing = false;
    }
  }

  private next(size: number): WaitingRow[] {
    // Pages that the user has left and lists that are hidden go on when they are shown again.
    const lists = new Set([...this.waiting].map(({ element }) => element.parentElement));
    const hidden = new Set([...lists].filter(list => list?.closest('.ion-page-hidden, [hidden]')));
    const rows = [...this.waiting].filter(({ element }) => !hidden.has(element.parentElement));
    const following = rows.filter(({ number }) => number >= this.from);
    if (following.length) return following.slice(0, size);
    // Without scroll anchoring (WebKit), rows drawn above the screen would move what the user is reading.
    if (!CSS.supports('overflow-anchor', 'auto')) return [];
    this.from = 0;
    return rows.slice(0, size);
  }
}

const WAITING_ROW = 'pla-waiting-row';

/**
 * Gives waiting rows the role and the height of the others, so that the page has its length from the start. What is at
 * the top of the screen stays there, as the page may have scrolled to a row by now.
 */
async function fitIn(rows: HTMLElement[]): Promise<void> {
  const waiting = rows.filter(({ localName, isConnected }) => localName === WAITING_ROW && isConnected);
  if (!waiting.length) return;
  const scroller = await waiting[0].closest('ion-content')?.getScrollElement();
  const edge = scroller?.getBoundingClientRect().top ?? 0;
  const first = waiting.find(row => row.getBoundingClientRect().bottom > edge) ?? waiting[0];
  const place = first.getBoundingClientRect().top;
  for (const row of waiting) if (row.parentElement?.role === 'list') row.role = 'listitem';
  let height = 0;
  const lists = Array.from(new Set(waiting.map(({ parentElement }) => parentElement)), list => {
    // A list below may have no drawn row yet.
    height = list?.querySelector<HTMLElement>(`:scope > :not(${WAITING_ROW})`)?.offsetHeight || height;
    return { list, height };
  });
  for (const { list, height } of lists) if (height) list?.style.setProperty('--pla-row-height', `${height}px`);
  const moved = first.getBoundingClientRect().top - place;
  if (scroller && moved) scroller.scrollTop += moved;
}

/** The text of a row that hasn't been drawn yet. */
@Component({
  selector: WAITING_ROW,
  template: '',
  styles: `
    :host {
      display: block;
      box-sizing: border-box;
      min-height: var(--pla-row-height, 4.5rem);
      padding: 12px var(--pla-gap);
      overflow-wrap: anywhere;
    }
  `,
})
export class WaitingRowComponent {}

/**
 * Draws the rows of a long list in steps. Until it is its turn, a row is only this text, which the browser's search and
 * screen readers find.
 */
@Directive({ selector: '[plaInSteps]' })
export class InStepsDirective implements OnChanges {
  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private readonly steps = inject(DrawingSteps);
  private placeholder?: ComponentRef<WaitingRowComponent>;

  readonly plaInSteps = input.required<string | null | undefined>();

  ngOnChanges(): void {
    if (!this.container.length) this.begin();
    if (this.placeholder) this.placeholder.location.nativeElement.textContent = this.plaInSteps();
  }

  private begin(): void {
    if (this.steps.mayDrawNow()) return void this.container.createEmbeddedView(this.template);
    this.placeholder = this.container.createComponent(WaitingRowComponent);
    this.placeholder.onDestroy(this.steps.wait(this.placeholder.location.nativeElement, () => this.draw()));
  }

  private draw(): void {
    this.placeholder = undefined;
    this.container.clear();
    this.container.createEmbeddedView(this.template).detectChanges();
  }
}

/** For a component that is a row of a long list: false until it is its turn to draw its buttons and pictures. */
export function injectIsDrawn(): Signal<boolean> {
  const steps = inject(DrawingSteps);
  const isDrawn = signal(steps.mayDrawNow());
  if (!isDrawn()) {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    inject(DestroyRef).onDestroy(steps.wait(element, () => isDrawn.set(true)));
  }
  return isDrawn.asReadonly();
}
