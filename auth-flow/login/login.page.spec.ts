/*
 * Tests which parts LoginPage shows and how long its loading overlay lasts. The tenant and company
 * settings states are the real ones, so a dispatched action reaches the page through its reducers
 * and selectors, while the services around it are stubs. Each test calls setUp for a page of its
 * own, dispatches actions and then reads the rendered tags or the overlay's record.
 */
import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  SenderName,
  TenantActions,
  TenantLookupErrorType,
  appSenderName,
  runningInLumeno,
  type TmsTenant,
} from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import { AppLoadingService, TitleService } from '@frame/ui';
import { AlertController } from '@ionic/angular';
import { Store, provideState, provideStore, type Action } from '@ngrx/store';
import { compSettingsFeature, tenantFeature } from '@session/tenant';
import type { Observable } from 'rxjs';
import { showSupportModal, useAccessCode } from './login-inputs';
import { LoginPage } from './login.page';

const tmsTenant: TmsTenant = { id: 't', activationCode: 'ACME' };
/**
 * The access code differs from the tenant's activation code, so a test that finds 'qa:ACME' knows
 * which of the two the page shows.
 */
const found = TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode: 'qa:ACME', timestamp: 0 });
const failed = TenantActions.LoadTenantFail({ companyAccessCode: 'NOPE', errorType: TenantLookupErrorType.INVALID });

/** The key of the text and what is inserted into it. */
const shownText = (key: string, { value }: { value?: string } = {}) => value ?? key;

const COMPANY = 'pla-tenant-association';
const SIGN_IN = 'pla-pellora-oidc-login';

/**
 * The defaults stand for the sign-in app running by itself with access codes. Without hasSupport
 * the token has no provider at all, which is how an app without a support view looks to the page.
 */
async function setUp({
  isInShell = false,
  app = SenderName.ZUV_AUTH_FLOW as SenderName,
  hasAccessCode = true,
  hasSupport = false,
} = {}) {
  // Counts how often the overlay was opened, and hides it at the first value of the watched work,
  // as the page signals the end of loading by a value.
  const overlay = { shown: 0, isShown: false };
  const watchObservable = (work: Observable<unknown>) => {
    overlay.shown++;
    overlay.isShown = true;
    work.subscribe(() => (overlay.isShown = false));
    return work;
  };
  // A fresh module gives each run its own token values and an untouched store.
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideStore(),
      provideState(tenantFeature),
      provideState(compSettingsFeature),
      { provide: runningInLumeno, useValue: isInShell },
      { provide: appSenderName, useValue: app },
      { provide: useAccessCode, useValue: hasAccessCode },
      ...(hasSupport ? [{ provide: showSupportModal, useValue: () => undefined }] : []),
      { provide: TranslationService, useValue: { instant: (key: string) => key, shownText } },
      { provide: TitleService, useValue: { setTitle: () => undefined } },
      { provide: AlertController, useValue: {} },
      { provide: AppLoadingService, useValue: { watchObservable } },
    ],
  });
  // The page's parts are plain tags here, because they have their own tests.
  TestBed.overrideComponent(LoginPage, { set: { imports: [TranslatePipe], schemas: [CUSTOM_ELEMENTS_SCHEMA] } });
  await TestBed.compileComponents();
  const fixture = TestBed.createComponent(LoginPage);
  const page: HTMLElement = fixture.nativeElement;
  const store = TestBed.inject(Store);
  return {
    overlay,
    dispatch: (action: Action) => store.dispatch(action),
    // Renders first, because a dispatched action isn't in the DOM until change detection has run.
    // The result lists the company entry or sign-in tags, then the footer's button texts, such as
    // the sign-in tag, 'qa:ACME' and 'mobile.support.support'.
    shows() {
      fixture.detectChanges();
      const asksFor = [...page.querySelectorAll('pla-tenant-association, pla-pellora-oidc-login')];
      const buttons = [...page.querySelectorAll('.footer zuv-button')];
      return [...asksFor.map(part => part.localName), ...buttons.map(button => button.textContent.trim())];
    },
  };
}

// The rows tell "no answer yet" from "no company": the shell shows the sign-in before it has
// answered and the company entry after TenantLoadAborted. In the last row even a found company and
// a support view must leave the page empty.
test.each([
  { name: 'by itself, before any lookup', expected: [COMPANY] },
  { name: 'by itself, without access codes', options: { hasAccessCode: false }, expected: [SIGN_IN] },
  {
    name: 'without access codes after a failure',
    options: { hasAccessCode: false },
    action: failed,
    expected: [COMPANY],
  },
  {
    name: 'with a company',
    options: { hasSupport: true },
    action: found,
    expected: [SIGN_IN, 'qa:ACME', 'mobile.support.support'],
  },
  { name: 'in the shell, before it has answered', options: { isInShell: true }, expected: [SIGN_IN] },
  {
    name: 'in the shell without a company',
    options: { isInShell: true },
    action: TenantActions.TenantLoadAborted(),
    expected: [COMPANY],
  },
  {
    name: 'with a company of the workforce product',
    options: { isInShell: true },
    action: TenantActions.SetVelquistTenant({ velquistTenant: { vanityUrl: 'https://acme.example' } }),
    expected: [COMPANY],
  },
  {
    name: 'in the shell, while it opens the sign-in app above the product app',
    options: { isInShell: true, app: SenderName.ZUV_TOV, hasSupport: true },
    action: found,
    expected: [],
  },
])('the page asks for the company or the user: $name', async ({ options, action, expected }) => {
  const page = await setUp(options);
  // Rows without an action check the state before any lookup.
  if (action) page.dispatch(action);
  expect(page.shows()).toEqual(expected);
});

test('the loading overlay stays open during a short gap between two steps', async () => {
  // Must come before the page is created, so that its timers run on the fake clock.
  vi.useFakeTimers();
  try {
    const page = await setUp();
    // The first rendering runs ngOnInit, which starts watching the loading state.
    page.shows();
    page.dispatch(TenantActions.LoadTenant({ companyAccessCode: 'ACME' }));
    page.dispatch(found);
    // 10 ms is within the gap of 20 ms, so the pending end of loading is dropped when the next
    // lookup starts.
    vi.advanceTimersByTime(10);
    page.dispatch(TenantActions.LoadTenant({ companyAccessCode: 'ACME' }));
    // Long enough for a timer that was not dropped to fire. One opening that is still shown proves
    // that the two lookups share an overlay.
    vi.advanceTimersByTime(1000);
    expect(page.overlay).toEqual({ shown: 1, isShown: true });
    page.dispatch(found);
    // Now nothing follows, and the overlay closes after the full 20 ms.
    vi.advanceTimersByTime(20);
    expect(page.overlay.isShown).toBe(false);
  } finally {
    // Runs after a failed expectation too, so that later tests get the real clock.
    vi.useRealTimers();
  }
});
