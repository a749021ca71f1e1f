/*
 * Shows how much the app is used. The page dispatches one load on creation, reads the usage entry
 * from the store, and derives two chart slides from it: visitors by platform, and employees who
 * did or did not visit. It also supplies labels for the page list, decides which of those pages
 * can be opened directly, and opens the glossary from the app bar.
 */
import { Component, computed, inject } from '@angular/core';
import { ZuvCarousel, ZuvSlide } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PagesService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PageOpenerService } from '@tovira/core/links/page-opener.service';
import { FormOpener, PlaCharts, PlaNumberPipe, PlaSharedModule, type AppBarAction, type ChartDatum } from '@tovira/ui';
import { InsightsActions, insightsFeature } from './insights.slice';

/**
 * The label, the sublabel and the names in `chartData` are finished texts, not translation keys.
 */
export interface PlatformInsightSlide {
  label: string;
  subLabel: string;
  chartData: ChartDatum[];
}

/** How many people use the app, on what, and for which pages. */
@Component({
  selector: 'pell-insights',
  imports: [PlaCharts, PlaSharedModule, ZuvCarousel, ZuvSlide],
  templateUrl: './insights.page.html',
  styles: `
    .slide {
      width: 100%;
      padding-top: var(--pla-gap);
      text-align: center;
    }
    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
    .slide p {
      margin: 0;
      color: var(--pla-quiet);
    }
  `,
})
export class InsightsPage {
  private readonly store = inject(Store);
  private readonly pages = inject(PagesService);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);

  protected readonly opener = inject(PageOpenerService);
  private readonly numbers = inject(PlaNumberPipe);
  protected readonly format = (value: number) => this.numbers.transform(value);
  protected readonly usage = this.store.selectSignal(insightsFeature.selectUsage);
  protected readonly actions: AppBarAction[] = [
    {
      icon: 'help',
      description: { translationKey: 'mobile.insights.glossary' },
      isPrimary: true,
      // An arrow function, so `this` is still the page when the app bar calls the handler.
      handler: () => this.showHelp(),
    },
  ];

  protected readonly slides = computed((): PlatformInsightSlide[] => {
    const usage = this.usage().value;
    // There are no slides before the first answer, and none if nobody visited, since the first
    // chart would have nothing but zeros.
    if (!usage) return [];
    const { ios, android, browser } = usage.visitors;
    const visitors = ios + android + browser;
    if (!visitors) return [];
    // Whoever uses two platforms is counted twice, so the sum can exceed the number of employees.
    // With 60, 30 and 30 visitors and 100 employees, the sum of 120 is cut to 100 and `notVisited`
    // becomes 0 instead of -20. With 20, 10 and 5 it is 35 against 65.
    const visited = Math.min(visitors, usage.employeeCount);
    const subLabel = this.translation.instant('mobile.insights.lastDays', { value: usage.days });
    // Keys are translated in the order in which they are written, which is also the order of the
    // chart's data.
    const slide = (key: string, values: Record<string, number>): PlatformInsightSlide => ({
      label: this.translation.instant(key),
      subLabel,
      chartData: Object.entries(values).map(([name, value]) => ({ name: this.translation.instant(name), value })),
    });
    return [
      slide('mobile.insights.uniqueVisitors', {
        'mobile.insights.ios': ios,
        'mobile.insights.android': android,
        'mobile.insights.browser': browser,
      }),
      slide('mobile.insights.employeeCounts', {
        'mobile.insights.visited': visited,
        'mobile.insights.notVisited': usage.employeeCount - visited,
      }),
    ];
  });

  constructor() {
    this.loadInsights();
  }

  /**
   * Kept apart from the constructor so that the template can call it too.
   */
  protected loadInsights(): void {
    this.store.dispatch(InsightsActions.loadUsage());
  }

  protected getPageNameById(pageId: string): string {
    // For a page without a label the result is a translation key, not a finished text.
    return this.pages.getLabel(pageId) ?? 'mobile.insights.otherPage';
  }

  /** Only pages that need no parameters can be opened from here. */
  protected opensByItself(pageId: string): boolean {
    // A page counts as opening by itself if it is searchable or a tab. An unknown id gives false.
    const page = this.pages.getPageByPageName(pageId);
    return !!(page?.searchable || page?.isTab);
  }

  private showHelp(): void {
    // Imported on demand, so the glossary's code is loaded only when somebody opens it.
    const load = () => import('./insights-help.component').then(file => file.InsightsHelpComponent);
    void this.forms.open(load, {}, 'mobile.insights.glossary');
  }
}
