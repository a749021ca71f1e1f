import { HttpClient } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import { retryRead } from '@frame/http';
import { firstValueFrom } from 'rxjs';

/** Settings that an installation can change without a new build. */
interface AppConfig {
  /** Pages on the vendor's web site. */
  termsOfUseUrl: string;
  privacyUrl: string;
  /** E-mail address for users' feedback about the app; without it, the app doesn't ask for feedback. */
  feedbackAddress?: string;
  /** Start of all links into the messaging product's app; without it, they open the company's own URL there. */
  messagingLinkHost?: string;
  /** Hosts whose engine for tax forms may run its scripts in the app; without them, no tax form opens. */
  formEngineHosts?: string[];
  /** URL and integrity hash ("sha384-...") of the usage analytics' script; without it, no usage is reported. */
  analytics?: { agentUrl: string; integrity: string };
}

/** Path of the configuration file, relative to the app's page. */
export const APP_CONFIG_PATH = new InjectionToken<string>('APP_CONFIG_PATH');

@Injectable()
export class AppConfigService {
  private readonly http = inject(HttpClient);
  private readonly path = inject(APP_CONFIG_PATH);
  private loaded?: AppConfig;

  /** Loaded before the first screen, so that every screen can read it. */
  get config(): AppConfig {
    if (!this.loaded) throw new Error('AppConfigService: the configuration is not loaded yet.');
    return this.loaded;
  }

  /** Goes on trying for as long as the network is gone, because the app can't start without its configuration. */
  async loadConfig(): Promise<void> {
    this.loaded = await firstValueFrom(this.http.get<AppConfig>(this.path).pipe(retryRead({ maxAttempts: Infinity })));
  }
}
