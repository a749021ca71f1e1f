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
/** How many are drawn later before the browser can handle a tap again. */
const PER_STEP = 10;

interface WaitingRow {
  element: HTMLElement;
  draw: () => void;
  observer?: IntersectionObserver;
}

/** Resolves after the browser has painted, so that it can handle taps and scrolling between two steps. */
const painted = () => new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)));

const isAboveScreen = ({ element }: WaitingRow) => element.getBoundingClientRect().bottom < 0;

/** Decides when each row of a long list is drawn: once the user has scrolled to it, or nearly. */
@Injectable({ providedIn: 'root' })
export class DrawingSteps {
  private readonly waiting = new Map<Element, WaitingRow>();
  /** Those that are on the screen, or less than a screen away. */
  private readonly near = new Set<WaitingRow>();
  /** Those that have come since the last paint. */
  private added: HTMLElement[] = [];
  private readonly observers = new WeakMap<Element, Promise<IntersectionObserver>>();
  private free = AT_ONCE;
  private isDrawing = false;

  /** Whether a row can be drawn right now, because only a few others have been in the same moment. */
  mayDrawNow(): boolean {
    if (this.free === AT_ONCE) setTimeout(() => (this.free = AT_ONCE));
    this.free = Math.max(this.free - 1, -1);
    return this.free >= 0;
  }

  /** Calls `draw` when it is the row's turn. Returns a function that takes the row out of the queue. */
  wait(element: HTMLElement, draw: () => void): () => void {
    this.waiting.set(element, { element, draw });
    if (!this.added.length) void this.watchAdded();
    this.added.push(element);
    return () => this.remove(element);
  }

  private remove(element: Element): void {
    const row = this.waiting.get(element);
    if (!row) return;
    this.waiting.delete(element);
    this.near.delete(row);
    row.observer?.unobserve(element);
  }

  private async watchAdded(): Promise<void> {
    await painted();
    const added = this.added.splice(0);
    await fitIn(added);
    for (const element of added) {
      const observer = await this.observerOf(element.closest('ion-content'));
      const row = this.waiting.get(element);
      if (row) row.observer = observer;
      if (row) observer.observe(element);
    }
  }

  private observerOf(content: HTMLIonContentElement | null): Promise<IntersectionObserver> {
    const key = content ?? document.documentElement;
    const observer = this.observers.get(key) ?? this.makeObserver(content);
    this.observers.set(key, observer);
    return observer;
  }

  private async makeObserver(content: HTMLIonContentElement | null): Promise<IntersectionObserver> {
    // Without scroll anchoring (WebKit), rows drawn above the screen would move what the user is reading.
    const above = CSS.supports('overflow-anchor', 'auto') ? '100%' : '0px';
    return new IntersectionObserver(entries => this.follow(entries), {
      root: await content?.getScrollElement(),
      rootMargin: `${above} 0px 100%`,
    });
  }

  /** Rows of a page that the user has left aren't near either: they go on when it is shown again. */
  private follow(entries: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting } of entries) {
      const row = this.waiting.get(target);
      if (row && isIntersecting) this.near.add(row);
      else if (row) this.near.delete(row);
    }
    void this.drawNear();
  }

  private async drawNear(): Promise<void> {
    if (this.isDrawing) return;
    this.isDrawing = true;
    try {
      while (this.near.size) {
        const near = [...this.near];
        const rows = [...near.filter(row => !isAboveScreen(row)), ...near.filter(isAboveScreen)].slice(0, PER_STEP);
        for (const row of rows) {
          this.remove(row.element);
          row.draw();
        }
        await painted();
      }
    } finally {
      this.isDrawing = false;
    }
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
