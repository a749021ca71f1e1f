/*
 * Greets the user with today's date and lays out their quick links as tiles on pages that scroll
 * sideways. The number of columns follows from the document's width, and the links are cut into
 * pages of that many columns times three rows, so a change of either regroups the tiles. Almost
 * all state is in signals made from the services' streams; many are undefined until the first
 * value arrives. The clock is a signal too, renewed by a timer, by events of the document and
 * whenever Ionic shows the page.
 */
import { AsyncPipe } from '@angular/common';
import { Component, DOCUMENT, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon, ZuvListItem } from '@bindings/generated/elements';
import { logoAddress } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { DEFAULT_LANGUAGE, TranslatePipe, TranslationService } from '@frame/language';
import { NavigationDataService, PagesService } from '@frame/navigation';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Store } from '@ngrx/store';
import { fromEvent, interval, map, merge, timer } from 'rxjs';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { dateFormatter } from '../../ui/formats/formatters';
import { PersonAvatarComponent } from '../../ui/person-avatar/person-avatar.component';
import { ResponsiveService } from '../../ui/responsive/responsive.service';
import { LocalizedStringPipe } from '../../ui/localized-string/localized-string.pipe';
import { CustomBrandingFacade } from '../branding/custom-branding.facade';
import { PageOpenerService } from '../links/page-opener.service';
import { MyselfDataService } from '../people/myself-data.service';
import { HomePageInit } from '../people/people.actions';
import { AppVisitToHomePageSuccess } from '../state/app.actions';
import { QuickLinksService, type QuickLink } from './quick-links.service';

/** Number of tiles in a row, by minimum page width. */
const COLUMNS = [
  { from: 840, columns: 6 },
  { from: 600, columns: 5 },
  { from: 480, columns: 4 },
  { from: 0, columns: 3 },
];
/**
 * Together with the columns, this sets the size of a page: a width of 700 gives 5 columns and so
 * 15 tiles.
 */
const ROWS = 3;
const LONG_WAIT_MS = 8000;

/** The app's first page: a greeting, the search and the user's tiles ("Shortcuts", in the code quick links). */
@Component({
  selector: 'pla-home-page',
  imports: [
    AppBarComponent,
    AsyncPipe,
    IonContent,
    IonHeader,
    LocalizedStringPipe,
    PersonAvatarComponent,
    TranslatePipe,
    ZuvButton,
    ZuvIcon,
    ZuvListItem,
  ],
  templateUrl: './home.page.html',
  styleUrl: './home.page.css',
})
export class HomePage {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly opener = inject(PageOpenerService);
  protected readonly navigation = inject(NavigationDataService);

  protected readonly isTablet$ = inject(DeviceDetailsService).deviceDetails.pipe(map(({ isTablet }) => isTablet));
  protected readonly logo = toSignal(
    inject(CustomBrandingFacade).getCustomBrandingLogo.pipe(map(logo => logo && logoAddress(logo))),
  );
  protected readonly myself = toSignal(inject(MyselfDataService).getMyself());
  /**
   * Empty while the user is unknown or has no preferred name.
   */
  protected readonly name = computed(() => this.myself()?.preferredName ?? '');

  protected readonly hasSafetyForm = toSignal(inject(PagesService).isPageEnabled('WorkforceContinuityFormPage'));

  /**
   * Holds a new `Date` after each tick, so `today` is computed again. Its text usually stays the
   * same, and then the signal doesn't notify the view.
   */
  private readonly now = signal(new Date());
  private readonly language = toSignal(this.translation.currentLang$);
  protected readonly today = computed(() =>
    dateFormatter(this.language() ?? DEFAULT_LANGUAGE, { weekday: 'long', day: 'numeric', month: 'long' }).format(
      this.now(),
    ),
  );

  private readonly quickLinks = inject(QuickLinksService);
  private readonly links = toSignal(this.quickLinks.shown$);
  /**
   * Counts the links that the user may open, not those switched on. It therefore stays true for a
   * user who has hidden them all.
   */
  protected readonly hasAvailableLinks = toSignal(this.quickLinks.available$.pipe(map(({ length }) => length > 0)));
  /**
   * Until the width is known, 0 selects the narrowest layout with 3 columns.
   */
  private readonly width = toSignal(inject(ResponsiveService).documentWidth$, { initialValue: 0 });
  /**
   * `find` takes the first match, so `COLUMNS` must stay sorted from wide to narrow. The entry
   * from 0 matches last, which is why there is a result for every width and the `!` holds.
   */
  protected readonly columns = computed(() => COLUMNS.find(({ from }) => from <= this.width())!.columns);
  /** Undefined until the user's links are known. */
  protected readonly linkPages = computed(() => {
    const links = this.links();
    const size = this.columns() * ROWS;
    // With 20 links and 3 columns, the size is 9 and `Math.ceil(20 / 9)` is 3, so the pages hold
    // 9, 9 and 2 links. No links give an empty list, which differs from undefined.
    return (
      links && Array.from({ length: Math.ceil(links.length / size) }, (_, n) => links.slice(n * size, (n + 1) * size))
    );
  });
  /** Whether to tell users that the server isn't responding. */
  protected readonly isWaitingLong = toSignal(timer(LONG_WAIT_MS).pipe(map(() => true)));
  /**
   * As many places as a full page has, such as 9 with 3 columns. The entries are empty, and only
   * their number counts.
   */
  protected readonly waitingTiles = computed(() => Array(this.columns() * ROWS));
  protected readonly hasMorePages = computed(() => (this.linkPages()?.length ?? 0) > 1);
  protected readonly currentSlide = signal(0);
  private readonly slides = viewChild<ElementRef<HTMLElement>>('slides');

  constructor() {
    const document = inject(DOCUMENT);
    // At midnight, and when the user comes back to the app, the date may be another one.
    merge(interval(60_000), fromEvent(document, 'resume'), fromEvent(document, 'visibilitychange'))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.now.set(new Date()));
    // Dispatched once for each instance of the page. Ionic keeps pages alive in its stack, so what
    // must happen on every visit belongs in `ionViewDidEnter`.
    this.store.dispatch(HomePageInit());
  }

  /**
   * Ionic calls this each time the page has come into view, also on the way back from another
   * page.
   */
  ionViewDidEnter(): void {
    this.now.set(new Date());
    this.store.dispatch(AppVisitToHomePageSuccess());
  }

  /** Marks the page of tiles to which the user has scrolled. */
  protected transitionEnd(): void {
    // The element must exist when this is called, whereas `showSlide` tolerates its absence.
    const { scrollLeft, clientWidth } = this.slides()!.nativeElement;
    // In right-to-left languages, `scrollLeft` is negative.
    this.currentSlide.set(Math.round(Math.abs(scrollLeft) / clientWidth));
  }

  protected showSlide(index: number): void {
    // `nearest` avoids needless vertical scrolling, and `start` follows the direction of the text.
    // An index without a page does nothing.
    this.slides()?.nativeElement.children[index]?.scrollIntoView({ block: 'nearest', inline: 'start' });
  }

  protected open({ id }: QuickLink): void {
    this.opener.open(id);
  }
}
