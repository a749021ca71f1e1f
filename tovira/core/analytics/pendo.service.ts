import { HttpErrorResponse } from '@angular/common/http';
import { DOCUMENT, Injectable, inject, signal } from '@angular/core';
import { LoggerService, pageWindow, tenantId$ } from '@frame/contracts';
import { filter, firstValueFrom } from 'rxjs';
import { AppConfigService } from '../start/app-config.service';

export interface AnalyticsEvent {
  eventName: string;
  [property: string]: unknown;
}

/** The object that the analytics service's script adds to `window`. */
interface PendoAgent {
  initialize(options: { visitor: object; account: object }): void;
  isReady?(): boolean;
  track(eventName: string, properties: object): void;
}

/** Reports usage to the analytics service. Does nothing if none is configured or its script hasn't loaded yet. */
@Injectable({ providedIn: 'root' })
export class PendoService {
  private readonly page = inject<Window & { pendo?: PendoAgent }>(pageWindow);
  private readonly document = inject(DOCUMENT);
  private readonly appConfig = inject(AppConfigService);
  private readonly logger = inject(LoggerService);
  private readonly tenantId$ = inject(tenantId$);

  /** Reason for the last failure, without any request or response data. */
  readonly lastError = signal('');

  initialize(): void {
    const { analytics } = this.appConfig.config;
    if (!analytics) return;
    const script = this.document.createElement('script');
    script.async = true;
    script.crossOrigin = 'anonymous';
    script.integrity = analytics.integrity;
    script.src = analytics.agentUrl;
    script.onload = () => void this.start();
    script.onerror = () => this.logger.warn('PendoService: the analytics script could not be loaded');
    this.document.head.append(script);
  }

  track({ eventName, ...properties }: AnalyticsEvent): void {
    if (this.page.pendo?.isReady?.()) this.page.pendo.track(eventName, properties);
  }

  trackError(error: unknown): void {
    const reason = error instanceof HttpErrorResponse ? `HTTP ${error.status}` : 'Client error';
    this.lastError.set(reason);
    this.track({ eventName: 'Error', reason });
  }

  /** The analytics service gets the company's id, but the user stays anonymous. */
  private async start(): Promise<void> {
    const id = await firstValueFrom(this.tenantId$.pipe(filter(Boolean)));
    this.page.pendo?.initialize({ visitor: {}, account: { id } });
  }
}
