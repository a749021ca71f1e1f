import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  LoggerService,
  SenderName,
  appSenderName,
  environment,
  isLoggedIn$,
  pageWindow,
  runningInLumeno,
  userLocaleCode$,
  type TmsTenant,
} from '@frame/contracts';
import { AppVersionInterceptor } from '@frame/http';
import { TranslationService } from '@frame/language';
import { FileSystemService } from '@frame/storage';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { Actions, provideEffects } from '@ngrx/effects';
import { Store, provideStore, type Action } from '@ngrx/store';
import { EventBusService, LumenoCommonHelperService, LumenoPersistenceService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { BehaviorSubject, of } from 'rxjs';
import { provideTenant } from '../provide-tenant';
import { tenantConfiguration, type TenantConfiguration } from '../tenant-configuration';
import { FakeShell } from './fake-shell';

export const TMS = 'https://tms.example/v2/activation';
export const GATEWAY = 'https://gateway.example';
export const SETTINGS = `${GATEWAY}/api/v1/companies/master/settings/pre-login`;

export const company = (id: string, ...more: [serviceCode: string, url: string][]): TmsTenant => ({
  id,
  activationCode: id.toUpperCase(),
  instances: [['Mobile.App.Gateway', GATEWAY], ...more].map(([serviceCode, url]) => ({ serviceCode, url })),
});

const CONFIGURATION: TenantConfiguration = {
  tenantManagement: {
    production: 'https://tms.example',
    development: 'https://tms-test.example/',
    byPrefix: [{ prefix: 'qa', url: 'https://tms-qa.example' }],
  },
  authNTenant: { id: 'authn', activationCode: 'AUTHN', authN: true },
  homeHub: { production: 'https://hub.example', development: 'https://hub-test.example' },
  companyHosts: { mainProduct: ['.tovira.example'], others: ['.velquist.example'] },
  illustrations: 'https://pictures.example',
};

/** The real store, effects and services of the current company, with mocked servers, shell and overlays. */
export class TenantTestApp {
  readonly actions: Action[] = [];
  readonly logger = new RecordingLogger();
  readonly shell = new FakeShell();
  readonly assign = vi.fn<(address: string) => void>();
  /** Whether the workforce product's tokens on the phone are valid. */
  isSignedOnAtWorkforce = false;
  /** What the phone's scanner reads. */
  scannedText = '';
  readonly presentModal = vi.fn(async () => undefined);
  readonly isLoggedIn = new BehaviorSubject(false);
  /** Messages of the alerts shown so far; `closeAlert` closes the last. */
  readonly alerts: string[] = [];
  closeAlert: () => void = () => undefined;

  constructor({ inShell = false } = {}) {
    const alertController = {
      create: async ({ message }: { message: string }) => {
        this.alerts.push(message);
        const closed = new Promise<void>(resolve => (this.closeAlert = resolve));
        return { present: async () => undefined, onDidDismiss: () => closed };
      },
    };
    const barcodeScanner = { scan: (succeed: (result: object) => void) => succeed({ text: this.scannedText }) };
    const workforcePlugin = {
      morlekUtilities: {
        performCommand: (_command: string, done: (answer: object) => void) =>
          done({ status: this.isSignedOnAtWorkforce }),
      },
      morlekDatabase: { setStringPropertyValue: (...[, , , done]: [string, string, string, () => void]) => done() },
    };
    const phone = { ...this.shell.page, ...workforcePlugin, cordova: { plugins: { barcodeScanner } } };
    const page = { ...(inShell && phone), document, location: { assign: this.assign, hash: '' } };
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideStore(),
        provideEffects(),
        provideHttpClient(withInterceptorsFromDi()),
        { provide: HTTP_INTERCEPTORS, multi: true, useClass: AppVersionInterceptor },
        provideHttpClientTesting(),
        provideTenant(),
        { provide: tenantConfiguration, useValue: CONFIGURATION },
        { provide: environment, useValue: { production: true } },
        { provide: runningInLumeno, useValue: inShell },
        { provide: appSenderName, useValue: SenderName.ZUV_AUTH_FLOW },
        { provide: isLoggedIn$, useValue: this.isLoggedIn },
        { provide: userLocaleCode$, useValue: of(null) },
        { provide: pageWindow, useValue: page },
        { provide: LoggerService, useValue: this.logger },
        { provide: AlertController, useValue: alertController },
        { provide: ModalController, useValue: { create: async () => ({ present: this.presentModal }) } },
        { provide: FileSystemService, useValue: { lumenoClearCacheDirectory: async () => undefined } },
        { provide: TranslationService, useValue: { instant: (key: string) => key, shownText: (key: string) => key } },
        {
          provide: EventBusService,
          useFactory: () => {
            const eventBus = new EventBusService(page as unknown as Window, this.logger, SenderName.ZUV_AUTH_FLOW);
            eventBus.init();
            return eventBus;
          },
        },
        {
          provide: LumenoPersistenceService,
          useFactory: () => new LumenoPersistenceService(inject(EventBusService), this.logger),
        },
        {
          provide: LumenoCommonHelperService,
          useFactory: () =>
            new LumenoCommonHelperService(
              page as unknown as Window,
              inject(EventBusService),
              inject(LumenoPersistenceService),
              this.logger,
            ),
        },
      ],
    });
    TestBed.inject(Actions).subscribe(action => this.actions.push(action));
  }

  get store(): Store {
    return TestBed.inject(Store);
  }

  get server(): HttpTestingController {
    return TestBed.inject(HttpTestingController);
  }

  dispatch(action: Action): void {
    this.store.dispatch(action);
  }

  count({ type }: { type: string }): number {
    return this.actions.filter(action => action.type === type).length;
  }

  /** Waits until an action has been dispatched. */
  async seen<Wanted extends { type: string }>(wanted: Wanted): Promise<void> {
    await vi.waitFor(() => expect(this.actions.map(({ type }) => type)).toContain(wanted.type));
  }
}
