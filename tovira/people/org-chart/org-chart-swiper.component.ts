/*
 * Connects the chart to Angular and to the page. It waits until the host has a size, then builds
 * the OrgChart from that size and passes touches and key presses to its gestures. The employeeId
 * input reaches the chart through an effect, and the chart's streams come back as signals and as
 * the focused output. Drawing calls back here to fill a cell with a person, whose photo may follow
 * later.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  type OnDestroy,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { LoggerService, pageWindow } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { keepCurrent } from '@frame/state/shown-data';
import { injectPageSize } from '@tovira/core/page-size';
import { PLEmployeeService, ProfileAccessHelper, type EmployeeId, type EmployeeRecord } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import Hammer from 'hammerjs';
import { Observable, debounceTime, distinctUntilChanged, filter, map, type OperatorFunction } from 'rxjs';
import { OrgChart } from './org-chart';
import { OrgChartDataService } from './org-chart-data';
import { OrgChartGestures } from './org-chart-gestures';
import { POOL_LENGTH, measureStage, type OrgChartCell } from './org-chart-model';

/** How long the size must stay the same before the chart is laid out again, in ms. */
const RESIZE_DEBOUNCE = 500;

/** The org chart. Its template is rendered once; after that, `OrgChart` and its gestures update the elements. */
@Component({
  selector: 'pla-org-chart-swiper',
  imports: [PlaSharedModule, ZuvProgressCircular],
  templateUrl: './org-chart-swiper.component.html',
  styleUrl: './org-chart-swiper.component.css',
})
export class OrgChartSwiper implements OnDestroy {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly page = inject(pageWindow);
  private readonly data = inject(OrgChartDataService);
  private readonly employees = inject(PLEmployeeService);
  private readonly profileAccessHelper = inject(ProfileAccessHelper);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly pageSize = injectPageSize();
  private readonly isDirectoryEnabled = toSignal(inject(FeatureFlagsService).isOn('CORE_DIRECTORY_VIEW'));

  /** The employee in the middle of the chart. */
  readonly employeeId = input.required<EmployeeId>();
  /** The user has moved somebody else to the middle. */
  readonly focused = output<EmployeeId>();

  protected readonly rowIds = [0, 1, 2];
  protected readonly pool = Array.from({ length: POOL_LENGTH }, (_, index) => index);
  /** Made once the element has a size. */
  protected readonly chart = signal<OrgChart | null>(null);
  protected readonly isLoaded = signal(false);
  protected readonly error = signal<unknown>(null);
  protected readonly focusedPerson = signal<EmployeeRecord | null>(null);
  private gestures?: OrgChartGestures;
  private recogniser?: HammerManager;

  constructor() {
    keepCurrent(
      () => ({ loaded: false, loading: !this.isLoaded() && !this.error(), error: this.error() }),
      () => this.error() && this.chart()?.retry(),
    );
    this.data.forgetReportingLines();
    // createChart looks up elements of the template, so they have to be rendered first.
    afterNextRender(() => this.followSize());
    // Runs again when the chart appears or the id changes, so an id that came before the chart is
    // shown as soon as there is one. Signals that show reads are untracked and don't run it again.
    effect(() => {
      const [chart, id] = [this.chart(), this.employeeId()];
      untracked(() => chart?.show(id));
    });
  }

  ngOnDestroy(): void {
    // First the source of the gestures, then the chart that they act on. Both are missing if the
    // host never had a size.
    this.recogniser?.destroy();
    this.chart()?.destroy();
  }

  /** Keys and screen readers click without a pointer; taps come from the recogniser. */
  protected activate(event: MouseEvent): void {
    if (event.detail === 0) this.gestures?.handleTap(event);
  }

  private followSize(): void {
    // Each subscription gets an observer of its own. A ResizeObserver also reports once when it
    // starts, so a host that already has a size gets its chart without being resized.
    const size$ = new Observable<void>(subscriber => {
      const observer = new ResizeObserver(() => subscriber.next());
      observer.observe(this.host);
      return () => observer.disconnect();
    });
    // A page that is covered by another one has no size.
    const hasSize = () => this.host.clientWidth > 0 && this.host.clientHeight > 0;
    size$
      .pipe(
        filter(() => hasSize() && !this.chart()),
        this.untilDestroyed(),
      )
      .subscribe(() => this.createChart());
    // Measures after the pause, so only the final size counts. The first report comes by here too;
    // if width and row height are still those of the new chart, it is not laid out again.
    size$.pipe(debounceTime(RESIZE_DEBOUNCE), filter(hasSize), this.untilDestroyed()).subscribe(() => {
      const [chart, geometry] = [this.chart(), this.measure()];
      if (geometry.width !== chart?.stage.width || geometry.rowHeight !== chart.stage.rowHeight)
        chart?.resizeStage(geometry);
    });
  }

  /**
   * Also hands the lengths to the stylesheet. A width of 390 px gives three cells of 130 at a text
   * size of 16 px, but a single one at 24, as 390 is less than 18 * 24 = 432.
   */
  private measure() {
    const rem = parseFloat(getComputedStyle(this.page.document.documentElement).fontSize);
    const geometry = measureStage(this.host.clientWidth, this.host.clientHeight, rem);
    this.host.style.setProperty('--cell-width', `${geometry.cellWidth}px`);
    this.host.style.setProperty('--row-height', `${geometry.rowHeight}px`);
    this.host.style.setProperty('--avatar-size', `${geometry.avatarSize}px`);
    return geometry;
  }

  private createChart(): void {
    const { host, data, logger, pageSize } = this;
    const chart = new OrgChart({
      host,
      data,
      logger,
      pageSize,
      geometry: this.measure(),
      drawPerson: cell => this.drawPerson(cell),
    });
    // Subscribed before the chart signal is set, since that makes the effect call show.
    chart.initialDataLoaded$.subscribe(isLoaded => this.isLoaded.set(isLoaded));
    chart.error$.subscribe(error => this.error.set(error));
    chart.focusedEmployee$.subscribe(person => this.focusedPerson.set(person));
    // Emits ids and not records: a fresh record of the same person emits nothing more, nor does
    // null.
    chart.focusedEmployee$
      .pipe(
        map(person => person?.id),
        filter(Boolean),
        distinctUntilChanged(),
        this.untilDestroyed(),
      )
      .subscribe(id => this.focused.emit(id));
    const reducedMotion = this.page.matchMedia('(prefers-reduced-motion: reduce)');
    this.registerGestureHandlers(
      new OrgChartGestures(
        chart,
        person => this.openProfile(person),
        () => reducedMotion.matches,
      ),
    );
    this.chart.set(chart);
  }

  private registerGestureHandlers(gestures: OrgChartGestures): void {
    this.gestures = gestures;
    // Rows move up and down and slide sideways, hence all directions. A touch that is too long for
    // a tap ends in a pressup, which is handled like a tap.
    const recogniser = new Hammer.Manager(this.host.querySelector<HTMLElement>('.stage')!, {
      recognizers: [[Hammer.Pan, { direction: Hammer.DIRECTION_ALL }], [Hammer.Press], [Hammer.Tap]],
    });
    // A pan is recognised some pixels later, perhaps over another row.
    let target: EventTarget | null = null;
    recogniser.on('hammer.input', event => event.isFirst && (target = event.target));
    recogniser.on('panstart', event => gestures.handleDragStart({ ...event, target }));
    recogniser.on('panmove', event => gestures.handleDrag(event));
    recogniser.on('panend pancancel', event => gestures.handleDragRelease(event));
    recogniser.on('tap pressup', event => gestures.handleTap(event));
    this.recogniser = recogniser;
  }

  private openProfile({ id }: EmployeeRecord): void {
    // Before the flag is known it is undefined, which counts as off.
    if (!this.isDirectoryEnabled()) return;
    this.employees
      .getMyId()
      .pipe(this.untilDestroyed())
      .subscribe(myId => this.profileAccessHelper.navigateToProfileIfPermitted(myId, id));
  }

  private drawPerson(cell: OrgChartCell): void {
    const { data: person, elementRef, avatarRef, labelRef } = cell;
    // The label's first two children must be the name and the title, in this order.
    const [name, title] = labelRef.children;
    const reports = person?.directReports
      ? this.translation.instant('mobile.orgchart.directReportCount', { count: person.directReports })
      : '';
    avatarRef.dataset['initials'] = person?.initials ?? '';
    avatarRef.dataset['count'] = String(person?.directReports || '');
    name.textContent = person?.fullName ?? '';
    title.textContent = person?.jobTitle ?? '';
    // The renderer compares these labels to let the focus follow a person.
    elementRef.ariaLabel = person
      ? [person.fullName, person.jobTitle, reports].filter(Boolean).join(', ')
      : this.translation.instant('mobile.app.loading');
    // The cell may still have the photo of the person before; the initials stand in until a new
    // one arrives.
    avatarRef.style.backgroundImage = '';
    if (!person) return;
    this.employees
      .getEmployeePhoto(person.id, person.photoId)
      .pipe(this.untilDestroyed())
      .subscribe(url => {
        // The cell may show somebody else by now.
        if (!url || cell.data?.id !== person.id) return;
        // The quotes keep spaces and brackets in the URL from breaking the CSS value.
        avatarRef.style.backgroundImage = `url(${JSON.stringify(url)})`;
        avatarRef.dataset['initials'] = '';
      });
  }

  private untilDestroyed<T>(): OperatorFunction<T, T> {
    // The ref is passed in because this also runs outside an injection context, such as when a
    // cell is drawn.
    return takeUntilDestroyed(this.destroyRef);
  }
}
