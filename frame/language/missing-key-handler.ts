import { inject, Injectable } from '@angular/core';
import { environment } from '@frame/contracts/injection-tokens';
import { getValue, MissingTranslationHandler, type MissingTranslationHandlerParams } from '@ngx-translate/core';
import { filter, map, startWith, switchMap, type Observable } from 'rxjs';

/** Chooses the text for a missing key. */
@Injectable({ providedIn: 'root' })
export class MissingKeyHandler extends MissingTranslationHandler {
  private readonly production = inject(environment).production;

  /** The fallback text, and the key's own text as soon as it is loaded. */
  handle({ key, translateService, interpolateParams }: MissingTranslationHandlerParams): Observable<string> {
    return translateService.onTranslationChange.pipe(
      filter(({ translations }) => getValue(translations, key) !== undefined),
      switchMap(() => translateService.get(key, interpolateParams)),
      map(String),
      startWith(this.fallbackText(key)),
    );
  }

  /** In production, the last segment of the key. Otherwise the whole key, so that developers see what is missing. */
  fallbackText(key: string): string {
    if (!this.production || !key || key.toLowerCase().startsWith('vaq.')) return key;
    return key.slice(key.lastIndexOf('.') + 1);
  }
}
