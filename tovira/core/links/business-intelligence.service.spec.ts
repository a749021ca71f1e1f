/*
 * Tests the sign-on to reporting, from the tap through the request for an address to the window
 * that shows it. Window, alerts, login state and translations are replaced, while HTTP goes
 * through Angular's testing backend, so a test decides when and with what the server answers.
 * `navigating` tells when a run is over.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LoggerService, apiBaseUrl$, isLoggedIn$ } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { BehaviorSubject, of } from 'rxjs';
import { BusinessIntelligenceService } from './business-intelligence.service';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';

const reserved = { show: vi.fn(), close: vi.fn() };
const browser = { reserveWindow: vi.fn(() => reserved) };
const alerts = { create: vi.fn(async () => ({ present: async () => undefined })) };
const address = 'https://gateway.example/api/v1/cognos/ssourl';

function start() {
  const isLoggedIn = new BehaviorSubject(true);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: apiBaseUrl$, useValue: of('https://gateway.example/') },
      { provide: isLoggedIn$, useValue: isLoggedIn },
      { provide: OpenUrlWindowService, useValue: browser },
      { provide: AlertController, useValue: alerts },
      { provide: LoggerService, useValue: { error: vi.fn() } },
      { provide: TranslationService, useValue: { instant: (key: string) => `${key}<br/><br/>Try again` } },
    ],
  });
  return {
    reporting: TestBed.inject(BusinessIntelligenceService),
    server: TestBed.inject(HttpTestingController),
    isLoggedIn,
  };
}

// The mocks are shared by the tests, so their calls would add up. Clearing keeps their
// implementations.
beforeEach(() => void vi.clearAllMocks());

test('two quick taps sign on once, and after a failure the user sees an error and can try again', async () => {
  const { reporting, server } = start();

  reporting.navigateToReporting();
  reporting.navigateToReporting();
  // `window.open` must run in the tap's own event handler, or Safari blocks it.
  expect(browser.reserveWindow).toHaveBeenCalledOnce();
  // A successful response without `ssoUrl` counts as a failure. `expectOne` would also fail if the
  // second tap had sent a request of its own.
  server.expectOne(address).flush({});
  expect(alerts.create).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ backdropDismiss: false, message: 'mobile.menu.reportingBI.error\n\nTry again' }),
  );
  // The alert is created and presented through promises, so the end of the run has to be awaited.
  await vi.waitFor(() => expect(reporting.navigating).toBe(false));
  expect(reserved.show).not.toHaveBeenCalled();
  expect(reserved.close).toHaveBeenCalledOnce();

  reporting.navigateToReporting();
  // A `javascript:` address ends in the alert as well; the single `show` call at the end of the
  // test proves that it wasn't opened.
  server.expectOne(address).flush({ ssoUrl: 'javascript:alert(document.domain)' });
  await vi.waitFor(() => expect(reporting.navigating).toBe(false));
  expect(alerts.create).toHaveBeenCalledTimes(2);

  reporting.navigateToReporting();
  server.expectOne(address).flush({ ssoUrl: 'https://reports.example/?t=1' });
  expect(reserved.show).toHaveBeenCalledExactlyOnceWith('https://reports.example/?t=1');
});

test.each([
  ['an address', { ssoUrl: 'https://reports.example/?t=1' }],
  ['a failure', null],
])('after a sign-out, %s that comes late opens nothing', (_answer, answer) => {
  const { reporting, server, isLoggedIn } = start();
  reporting.navigateToReporting();
  isLoggedIn.next(false);
  // Flushing a cancelled request throws, so the request has to outlive the sign-out and its answer
  // must be ignored on arrival.
  server.expectOne(address).flush(answer);
  expect(reserved.show).not.toHaveBeenCalled();
  expect(reserved.close).toHaveBeenCalledOnce();
  expect(alerts.create).not.toHaveBeenCalled();
  expect(reporting.navigating).toBe(false);
});
