import { CUSTOM_ELEMENTS_SCHEMA } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TenantActions, TenantLookupErrorType, runningInLumeno, type TmsTenant } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AppLoadingService, TitleService } from '@frame/ui';
import { AlertController } from '@ionic/angular';
import { Store, provideState, provideStore, type Action } from '@ngrx/store';
import type { Observable } from 'rxjs';
import { compSettingsFeature, tenantFeature } from '../tenant';
import { showSupportModal, useAccessCode } from './login-inputs';
import { LoginPage } from './login.page';

const tmsTenant: TmsTenant = { id: 't', activationCode: 'ACME' };
const found = TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode: 'qa:ACME', timestamp: 0 });
const failed = TenantActions.LoadTenantFail({ companyAccessCode: 'NOPE', errorType: TenantLookupErrorType.INVALID });

function setUp({ isInShell = false, hasAccessCode = true, hasSupport = false } = {}) {
  const overlay = { shown: 0, isShown: false };
  const watchObservable = (work: Observable<unknown>) => {
    overlay.shown++;
    overlay.isShown = true;
    work.subscribe(() => (overlay.isShown = false));
    return work;
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideStore(),
      provideState(tenantFeature),
      provideState(compSettingsFeature),
      { provide: runningInLumeno, useValue: isInShell },
      { provide: useAccessCode, useValue: hasAccessCode },
      ...(hasSupport ? [{ provide: showSupportModal, useValue: () => undefined }] : []),
      { provide: TranslationService, useValue: { instant: (key: string) => key } },
      { provide: TitleService, useValue: { setTitle: () => undefined } },
      { provide: AlertController, useValue: {} },
      { provide: AppLoadingService, useValue: { watchObservable } },
    ],
  });
  // Tests only which parts the page shows. The parts have their own tests.
  TestBed.overrideComponent(LoginPage, {
    set: {
      imports: [],
      schemas: [CUSTOM_ELEMENTS_SCHEMA],
      template: `
        @if (showCompanyEntry()) { company } @else { sign-in }
        {{ companyAccessCode() }} @if (useAccessCode && showSupportModal) { support }
        <ng-container #dynamicContent />
      `,
    },
  });
  const fixture = TestBed.createComponent(LoginPage);
  const store = TestBed.inject(Store);
  return {
    overlay,
    dispatch: (action: Action) => store.dispatch(action),
    shows() {
      fixture.detectChanges();
      return (fixture.nativeElement as HTMLElement).textContent.trim().split(/\s+/);
    },
  };
}

test.each([
  { name: 'by itself, before any lookup', expected: ['company'] },
  { name: 'by itself, without access codes', options: { hasAccessCode: false }, expected: ['sign-in'] },
  {
    name: 'without access codes after a failure',
    options: { hasAccessCode: false },
    action: failed,
    expected: ['company'],
  },
  { name: 'with a company', options: { hasSupport: true }, action: found, expected: ['sign-in', 'qa:ACME', 'support'] },
  { name: 'in the shell, before it has answered', options: { isInShell: true }, expected: ['sign-in'] },
  {
    name: 'in the shell without a company',
    options: { isInShell: true },
    action: TenantActions.TenantLoadAborted(),
    expected: ['company'],
  },
  {
    name: 'with a company of the workforce product',
    options: { isInShell: true },
    action: TenantActions.SetVelquistTenant({ velquistTenant: { vanityUrl: 'https://acme.example' } }),
    expected: ['company'],
  },
])('the page asks for the company or the user: $name', ({ options, action, expected }) => {
  const page = setUp(options);
  if (action) page.dispatch(action);
  expect(page.shows()).toEqual(expected);
});

test('the loading overlay stays open during a short gap between two steps', () => {
  vi.useFakeTimers();
  try {
    const page = setUp();
    page.shows();
    page.dispatch(TenantActions.LoadTenant({ companyAccessCode: 'ACME' }));
    page.dispatch(found);
    vi.advanceTimersByTime(10);
    page.dispatch(TenantActions.LoadTenant({ companyAccessCode: 'ACME' }));
    vi.advanceTimersByTime(1000);
    expect(page.overlay).toEqual({ shown: 1, isShown: true });
    page.dispatch(found);
    vi.advanceTimersByTime(20);
    expect(page.overlay.isShown).toBe(false);
  } finally {
    vi.useRealTimers();
  }
});
