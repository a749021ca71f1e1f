import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import type { ProductPlugins } from '@plugins/install';

/** The workforce plug-in's local authentication. The promises always resolve, with the plug-in's result or error. */
@Injectable({ providedIn: 'root' })
export class VlqLocalAuthService {
  private readonly page = inject<Window & ProductPlugins>(pageWindow);
  private readonly translation = inject(TranslationService);

  /** Only by fingerprint or face. */
  executeLocalAuthBio(): Promise<unknown> {
    return this.challenge('bioAuth');
  }

  /** By any method of the phone. */
  executeLocalAuthAny(): Promise<unknown> {
    return this.challenge('anyAuth');
  }

  private challenge(action: 'bioAuth' | 'anyAuth'): Promise<unknown> {
    const prompt = this.translation.instant('mobile.lumeno.velquist.biometricsPrompt');
    return new Promise(resolve => {
      try {
        this.page.morlekLocalAuth![action](prompt, resolve, resolve);
      } catch (error) {
        resolve(error);
      }
    });
  }
}
