import { Injectable, inject } from '@angular/core';
import { ScreenBreakpoint } from '@bindings/breakpoints';
import { DeviceDetailsService } from '@frame/device';
import { pageWindow } from '@frame/contracts';
import { Platform } from '@ionic/angular/platform';
import {
  combineLatest,
  debounceTime,
  defer,
  distinctUntilChanged,
  from,
  fromEvent,
  map,
  merge,
  of,
  shareReplay,
  type Observable,
} from 'rxjs';

/** Each breakpoint with the smallest document width at which it applies, in ascending order. */
export const Breakpoints = ScreenBreakpoint;
type Breakpoint = keyof typeof Breakpoints;

const RESIZE_DEBOUNCE_MS = 100;

/** The size of the app's page, and what fits into it. */
@Injectable({ providedIn: 'root' })
export class ResponsiveService {
  private readonly page = inject(pageWindow);
  private readonly platform = inject(Platform);
  private readonly breakpoints = Object.keys(Breakpoints) as Breakpoint[];

  readonly documentWidth$ = this.measure(({ clientWidth }) => clientWidth);
  readonly documentHeight$ = this.measure(({ clientHeight }) => clientHeight);

  readonly breakpoint: Observable<Breakpoint | null> = this.documentWidth$.pipe(
    map(width => this.determineBreakpointForWidth(width)),
    distinctUntilChanged(),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** Whether there is enough space for two pages side by side. */
  readonly isSplitViewSupported: Observable<boolean> = combineLatest([
    inject(DeviceDetailsService).deviceDetails,
    this.breakpoint,
  ]).pipe(
    map(([{ isTablet }, breakpoint]) => {
      const width = breakpoint ? Breakpoints[breakpoint] : 0;
      return width >= Breakpoints.M || (isTablet && width >= Breakpoints.S);
    }),
  );

  isWidthLessThanOrEqualTo(pixels: number): Observable<boolean> {
    return this.compare(this.documentWidth$, width => width <= pixels);
  }

  /** Whether the page is wider than this. @public */
  isWidthGreaterThan(pixels: number): Observable<boolean> {
    return this.compare(this.documentWidth$, width => width > pixels);
  }

  /** Whether the page is at least this high. @public */
  isHeightGreaterThanOrEqualTo(pixels: number): Observable<boolean> {
    return this.compare(this.documentHeight$, height => height >= pixels);
  }

  /** The names of the breakpoints, from the smallest on. @public */
  getBreakpoints(): Breakpoint[] {
    return [...this.breakpoints];
  }

  /** The media query for a breakpoint and all larger ones, or with "exact" only for that one. @public */
  getMediaQuery(name: string, mode = 'min-width'): string | null {
    const index = this.breakpoints.indexOf(name as Breakpoint);
    if (index < 0) return null;
    const from = `(min-width: ${Breakpoints[this.breakpoints[index]]}px)`;
    const next = this.breakpoints[index + 1];
    return mode === 'exact' && next ? `${from} and (max-width: ${Breakpoints[next] - 1}px)` : from;
  }

  determineBreakpointForWidth(width: number): Breakpoint | null {
    return this.breakpoints.filter(name => Breakpoints[name] <= width).at(-1) ?? null;
  }

  private measure(read: (root: HTMLElement) => number): Observable<number> {
    return merge(
      of(null),
      fromEvent(this.page, 'resize').pipe(debounceTime(RESIZE_DEBOUNCE_MS)),
      defer(() => from(this.platform.ready())),
    ).pipe(
      map(() => read(this.page.document.documentElement)),
      distinctUntilChanged(),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  private compare(size$: Observable<number>, is: (size: number) => boolean): Observable<boolean> {
    return size$.pipe(map(is), distinctUntilChanged(), shareReplay({ bufferSize: 1, refCount: true }));
  }
}
