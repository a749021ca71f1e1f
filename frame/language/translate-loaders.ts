import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { assetBaseUrl$ } from '@frame/contracts/injection-tokens';
import { retryRead } from '@frame/http/retry-strategy';
import { joinUrl, path } from '@frame/http/paths';
import { TranslateLoader } from '@ngx-translate/core';
import { catchError, filter, of, switchMap, tap, type Observable } from 'rxjs';
import type { TranslationTable } from './translation-table';

/** Loads nothing: uses only the built-in English texts. */
@Injectable({ providedIn: 'root' })
export class EmptyTranslationLoader extends TranslateLoader {
  getTranslation(): Observable<TranslationTable> {
    return of({});
  }
}

/** Loads a language's texts from the app's assets. If that fails, the English ones from the root of the origin. */
@Injectable({ providedIn: 'root' })
export class WebTranslateLoader extends TranslateLoader {
  private readonly assetBaseUrl$ = inject(assetBaseUrl$);
  private readonly http = inject(HttpClient);
  /** The languages that have English texts, because their own couldn't be loaded. */
  readonly inEnglish = new Set<string>();

  getTranslation(language: string): Observable<TranslationTable> {
    return this.assetBaseUrl$.pipe(
      filter(base => !!base),
      switchMap(base =>
        this.http.get<TranslationTable>(joinUrl(base, path`assets/translations/${`${language}.json`}`)).pipe(
          retryRead(),
          tap(() => this.inEnglish.delete(language)),
          catchError(() => {
            this.inEnglish.add(language);
            return this.http.get<TranslationTable>('/assets/translations/en.json');
          }),
        ),
      ),
    );
  }
}
