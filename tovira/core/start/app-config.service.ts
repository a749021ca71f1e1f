import { HttpClient } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import { retryRead } from '@frame/http';
import { firstValueFrom } from 'rxjs';

/** What a company's installation can set without a new build. */
export interface AppConfig {
  /** Pages of the maker. */
  termsOfUseUrl: string;
  privacyUrl: string;
  /** Takes what users write about the app; without it they are not asked to. */
  feedbackAddress?: string;
  /** Where links into the messaging product's app begin; without it they lead to the company's own address there. */
  messagingLinkHost?: string;
  /** The usage analytics' script and the hash that it must have ("sha384-..."); without one nothing is reported. */
  analytics?: { agentUrl: string; integrity: string };
}

/** Path of the configuration file, from the app's own page. */
export const APP_CONFIG_PATH = new InjectionToken<string>('APP_CONFIG_PATH');

@Injectable()
export class AppConfigService {
  private readonly http = inject(HttpClient);
  private readonly path = inject(APP_CONFIG_PATH);
  private loaded?: AppConfig;

  /** Read before the first screen, so that every screen finds it. */
  get config(): AppConfig {
    if (!this.loaded) throw new Error('AppConfigService: the configuration is not loaded yet.');
    return this.loaded;
  }

  async loadConfig(): Promise<void> {
    this.loaded = await firstValueFrom(this.http.get<AppConfig>(this.path).pipe(retryRead()));
  }
}
