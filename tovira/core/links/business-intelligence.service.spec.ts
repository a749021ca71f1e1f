import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { LoggerService, apiBaseUrl$ } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { of } from 'rxjs';
import { BusinessIntelligenceService } from './business-intelligence.service';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';

const reserved = { show: vi.fn(), close: vi.fn() };
const browser = { reserveWindow: vi.fn(() => reserved) };
const alerts = { create: vi.fn(async () => ({ present: async () => undefined })) };
const address = 'https://gateway.example/api/v1/cognos/ssourl';

test('two quick taps sign on once, and after a failure the user sees an error and can try again', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: apiBaseUrl$, useValue: of('https://gateway.example/') },
      { provide: OpenUrlWindowService, useValue: browser },
      { provide: AlertController, useValue: alerts },
      { provide: LoggerService, useValue: { error: vi.fn() } },
      { provide: TranslationService, useValue: { instant: (key: string) => `${key}<br/><br/>Try again` } },
    ],
  });
  const reporting = TestBed.inject(BusinessIntelligenceService);
  const server = TestBed.inject(HttpTestingController);

  reporting.navigateToReporting();
  reporting.navigateToReporting();
  // `window.open` must run in the tap's own event handler, or Safari blocks it.
  expect(browser.reserveWindow).toHaveBeenCalledOnce();
  server.expectOne(address).flush({});
  expect(alerts.create).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ backdropDismiss: false, message: 'mobile.menu.reportingBI.error\n\nTry again' }),
  );
  await vi.waitFor(() => expect(reporting.navigating).toBe(false));
  expect(reserved.show).not.toHaveBeenCalled();
  expect(reserved.close).toHaveBeenCalledOnce();

  reporting.navigateToReporting();
  server.expectOne(address).flush({ ssoUrl: 'javascript:alert(document.domain)' });
  await vi.waitFor(() => expect(reporting.navigating).toBe(false));
  expect(alerts.create).toHaveBeenCalledTimes(2);

  reporting.navigateToReporting();
  server.expectOne(address).flush({ ssoUrl: 'https://reports.example/?t=1' });
  expect(reserved.show).toHaveBeenCalledExactlyOnceWith('https://reports.example/?t=1');
});
