/*
 * Checks page lookup, enablement and search against the real registry, with flags, translations,
 * logger and the search word service replaced by the subjects and mocks below. Tests that need the
 * service call `setup` first, then push values into those subjects to act as a change of flags,
 * texts, language or pages. Results are read through `latest`, which stays subscribed, so one
 * result can be checked again after each change.
 */
import { TestBed } from '@angular/core/testing';
import { isLoggedIn$ } from '@frame/contracts/injection-tokens';
import type { LocalizedString } from '@frame/contracts/localized-string';
import { LoggerService } from '@frame/contracts/logger';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { BehaviorSubject, map, of, Subject, throwError, type Observable } from 'rxjs';
import { searchPages } from './page-search';
import texts from './texts.en.json';
import {
  PageEnablementService,
  pageRegistry,
  PagesService,
  provideDynamicPages,
  provideSearchableService,
  staticPages,
  type DynamicPage,
} from './index';

const flagsOn = new BehaviorSubject<string[]>([]);
const english: Record<string, string> = {
  ...texts,
  'pellora.Pay': 'Pay',
  'mobile.home.timeOff': 'Time off',
  'pellora.PelloraInbox': 'Inbox',
  'pellora.Benefits': 'Benefits',
};

/**
 * A plain subject replays nothing, so pages must be emitted after `setup` has created the service
 * that listens.
 */
const dynamicPages = new Subject<DynamicPage[]>();
const dental = vi.fn((): Observable<Record<string, LocalizedString[]>> => of({ BenefitsPage: [{ value: 'Dental' }] }));
const language = new BehaviorSubject('en-US');
const tableChanges = new Subject<void>();
/**
 * A text's own value wins over its key: { value: 'Dental' } gives "Dental", { translationKey:
 * 'pellora.Pay' } gives "Pay". A key that isn't in `english` gives null.
 */
const textOf = vi.fn((text: LocalizedString | null) => text?.value ?? english[text?.translationKey ?? ''] ?? null);
const logger = { error: vi.fn(), warn: vi.fn() };

function setup(extra: unknown[] = []) {
  // The mocks are shared by the tests, so calls from an earlier test would otherwise be counted in
  // the next.
  vi.clearAllMocks();
  flagsOn.next(['CORE_INBOX_VIEW', 'CORE_MYSELF_PAY_VIEW', 'CORE_MYSELF_TIME_OFF_VIEW']);
  class Benefits {
    getSearchableKeywords = dental;
  }
  TestBed.configureTestingModule({
    providers: [
      Benefits,
      { provide: staticPages, useValue: pageRegistry },
      provideSearchableService('BenefitsService', Benefits),
      { provide: isLoggedIn$, useValue: of(true) },
      { provide: LoggerService, useValue: logger },
      {
        provide: TranslationService,
        useValue: {
          currentLang$: language,
          onTranslationChange: tableChanges,
          fromLocalizedStringInstant: textOf,
        },
      },
      {
        provide: FeatureFlagsService,
        useValue: {
          // For an empty list `isOn` gives true and `hasAny` gives false, as `every` and `some`
          // do.
          isOn: (ids: string[]) => flagsOn.pipe(map(on => ids.every(id => on.includes(id)))),
          hasAny: (ids: string[]) => flagsOn.pipe(map(on => ids.some(id => on.includes(id)))),
        },
      },
      extra,
    ],
  });
  return TestBed.inject(PagesService);
}

/**
 * Returns the holder itself, not its value: later emissions overwrite `value`, and it stays
 * undefined until the first one.
 */
function latest<T>(stream: Observable<T>): { value?: T } {
  const held: { value?: T } = {};
  stream.subscribe(value => (held.value = value));
  return held;
}

const found = (pages: PagesService, query: string) =>
  latest(pages.searchIndex(query).pipe(map(hits => hits.map(({ pageId }) => pageId))));

test('the registry has no duplicate ids', () => {
  const ids = pageRegistry.map(({ id }) => id);
  // `indexOf` gives the first position, so only repeats are left, and a failure lists them.
  expect(ids.filter((id, position) => ids.indexOf(id) !== position)).toEqual([]);
});

test('pages are found by id or route, and ids by path', () => {
  const pages = setup();
  expect(pages.getRoute('home')).toBe('home');
  expect(pages.getLabel('InboxPage')).toBe('pellora.PelloraInbox');
  expect(pages.getQuicklinksDefaultParams('PersonHubPage')).toEqual({ id: 'myself' });
  // Two pages share this route. The map keeps the one registered last, while `getPageName` takes
  // the first in the list.
  expect(pages.getPageByPageName('year-end-forms')?.id).toBe('YearEndFormsPageCanada');
  expect(pages.getPageName('/year-end-forms')).toBe('YearEndFormsPageUSA');
  expect(pages.getPageName('/inbox?x=1')).toBe('InboxPage');
  expect(pages.getPageName('/person/123')).toBeNull();
  expect(pages.getTabPages().map(({ id }) => id)).toEqual(['HomePage', 'InboxPage', 'TeamPage', 'SearchPage']);
});

test.each([
  ['a page without a rule', 'HomePage', [], true],
  ['an unknown page', 'NoSuchPage', [], true],
  ['one flag of both lists', 'PaySettingsPage', ['PAY_AVAILABILITY_ENABLED'], false],
  ['all of both lists', 'PaySettingsPage', ['PAY_AVAILABILITY_ENABLED', 'CORE_MYSELF_PAY_DETAILS_VIEW'], true],
  ['an empty list of required flags', 'GivingPage', ['CORE_MYSELF_GIVING_EDIT'], true],
  ['no flag', 'GivingPage', [], false],
])('enabled with %s (%s)', (_name, page, on, enabled) => {
  const pages = setup();
  // Replaces the flags that `setup` turned on, so that only those of the row count.
  flagsOn.next(on);
  expect(latest(pages.isPageEnabled(page)).value).toBe(enabled);
});

test('PageEnablementService knows only the pages in its list', () => {
  setup();
  const unknown: string = 'NoSuchPage';
  expect(latest(TestBed.inject(PageEnablementService).isPageEnabled(unknown)).value).toBe(false);
});

describe('the page search', () => {
  test('matches the beginnings of words, in the label or the search words', () => {
    const pages = setup();
    pages.initializePageDataIndex();
    expect(found(pages, 'PAY').value).toContain('PayHubPage');
    expect(found(pages, 'ay').value).toEqual([]);
    // The order of the words is free, but "off time" isn't a part of "time off", so such a hit
    // scores Infinity and comes after matches of the whole query.
    expect(found(pages, 'off time').value).toContain('TimeOffPage');
    // The trailing space splits the query into "time" and an empty part, which matches only a text
    // that has an empty word itself. "time off" has none.
    expect(found(pages, 'time ').value).toEqual([]);
    expect(found(pages, 'inbox').value).toEqual(['InboxPage']);
  });

  test('doesn’t need accents', () => {
    const pages = [
      { pageId: 'TimeOffPage', label: 'Congés' },
      { pageId: 'PayHubPage', label: 'Paie' },
    ];
    const hits = ['conge', 'CONGÉ', 'congés'].map(query => searchPages(pages, query));
    expect(hits).toEqual([[pages[0]], [pages[0]], [pages[0]]]);
  });

  test('updates with the user’s flags', () => {
    const pages = setup();
    pages.initializePageDataIndex();
    const hits = found(pages, 'inbox');
    // The index isn't rebuilt here: the open search filters the same hits again.
    flagsOn.next([]);
    expect(hits.value).toEqual([]);
  });

  test('is built after the last change of the translations, and again with the services’ words', () => {
    // Must come before the index is requested, or the debounce would run on the real clock.
    vi.useFakeTimers();
    const pages = setup([provideDynamicPages(() => dynamicPages)]);
    // The words of a page's service are loaded only while the page is enabled.
    flagsOn.next(['BENEFITS_QUORIN_VIEW']);
    pages.initializePagesMetadataIndex();
    const hits = found(pages, 'dental');
    vi.advanceTimersByTime(900);
    // Restarts the wait of 1000 ms at 900. At 1800 only 900 ms have passed since this change, so
    // there is no index yet; at 1900 it is built.
    tableChanges.next();
    vi.advanceTimersByTime(900);
    expect(hits.value).toBeUndefined();
    vi.advanceTimersByTime(100);
    expect(hits.value).toEqual(['BenefitsPage']);
    // Without `searchable` this page never enters the index, but its arrival still causes a
    // rebuild.
    dynamicPages.next([{ id: 'Swaps', route: 'swaps', featureFlags: {}, label: { value: 'Swaps' } }]);
    tableChanges.next();
    vi.advanceTimersByTime(1000);
    expect(hits.value).toEqual(['BenefitsPage']);
    // The rebuilds share the stream kept for the Benefits page, so its service isn't asked again
    // while sign-in, flags and language stay the same.
    expect(dental).toHaveBeenCalledOnce();

    // Has to be set before the language changes, as that change asks the service again at once.
    // The error becomes an empty list of words, so "dental" finds nothing but the label still
    // matches.
    dental.mockReturnValueOnce(throwError(() => new Error('offline')));
    language.next('de-DE');
    vi.advanceTimersByTime(1000);
    expect(hits.value).toEqual([]);
    expect(found(pages, 'benefits').value).toEqual(['BenefitsPage']);
    vi.useRealTimers();
  });

  test('uses only the labels of the main pages if the index can’t be built', () => {
    const pages = setup();
    // Only the first lookup of a text throws. It breaks the full index, while the fallback index,
    // built right after it, gets its texts.
    textOf.mockImplementationOnce(() => {
      throw new Error('no table');
    });
    pages.initializePageDataIndex();
    expect(logger.error).toHaveBeenCalledOnce();
    expect(found(pages, 'inbox').value).toEqual(['InboxPage']);
    // This build succeeds, but the service stays with the fallback index once it was activated,
    // and that has labels only.
    pages.initializePageDataIndex();
    expect(found(pages, 'approvals').value).toEqual([]);
  });
});

test('a dynamic page replaces the one with its id, and has the search words of both', () => {
  const pages = setup([provideDynamicPages(() => of([])), provideDynamicPages(() => dynamicPages)]);
  const schedule: DynamicPage = {
    id: 'INBOXPAGE',
    route: 'workforce-inbox',
    featureFlags: {},
    label: { value: 'Workforce inbox' },
    searchable: true,
    searchKeywords: [{ value: 'Swaps' }, { translationKey: 'pellora.Task' }],
    isEnabled$Fn: () => of(true),
  };
  // The index is rebuilt at once, without the debounce, so the search below has an answer without
  // a call to build it.
  dynamicPages.next([schedule]);
  expect(found(pages, 'inbox').value).toEqual(['INBOXPAGE']);
  const keywords = pages.getSearchKeywords('INBOXPAGE')!;
  // The dynamic page's own words come first, then those of the replaced page, without the repeats.
  expect(keywords[0]).toEqual({ value: 'Swaps' });
  expect(keywords.filter(({ translationKey }) => translationKey === 'pellora.Task')).toHaveLength(1);
  expect(keywords).toContainEqual({ translationKey: 'pellora.Approvals' });
});
