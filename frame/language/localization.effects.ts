import { DOCUMENT, inject, Injectable } from '@angular/core';
import { pageWindow, userLocaleCode$ } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { timeToRetry } from '@frame/http/time-to-retry';
import { navIsReady$ } from '@frame/navigation/nav-is-ready';
import { createEffect } from '@ngrx/effects';
import { catchError, combineLatest, EMPTY, expand, map, of, switchMap, take, type Observable } from 'rxjs';
import { LanguageService } from './language.service';
import { DEFAULT_LANGUAGE } from './supported-languages';
import { WebTranslateLoader } from './translate-loaders';
import { englishTexts } from './translation-table';
import { TranslationService } from './translation.service';

/**
 * Starts with the built-in English texts, then uses the user's language once it is known. If its texts can't be loaded,
 * the app stays English until a later try succeeds.
 */
@Injectable()
export class LocalizationEffects {
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly languages = inject(LanguageService);
  private readonly userLocaleCode$ = inject(userLocaleCode$);
  private readonly navIsReady$ = inject(navIsReady$);
  private readonly document = inject(DOCUMENT);
  private readonly page = inject(pageWindow);
  private readonly texts = inject(WebTranslateLoader);

  constructor() {
    this.logger.debug('LocalizationEffects: setting default language (en-US) and its translations');
    // Set the texts first. For a default language without any, the file would be loaded and replace them.
    this.translation.setLocale(DEFAULT_LANGUAGE, inject(englishTexts));
    this.translation.setDefaultLang(DEFAULT_LANGUAGE);
  }

  readonly updateWebTranslations$ = createEffect(
    () =>
      combineLatest([this.userLocaleCode$, this.navIsReady$]).pipe(
        switchMap(([locale, navIsReady]) => {
          if (!locale || !navIsReady) return EMPTY;
          const language = this.languages.normalizeToSupportedLanguage(locale);
          return this.load(language).pipe(
            expand((isLoaded, failures) =>
              isLoaded ? EMPTY : timeToRetry(this.page, failures).pipe(switchMap(() => this.load(language))),
            ),
          );
        }),
      ),
    { dispatch: false },
  );

  /** Uses the language. Emits false if its texts are English because its own couldn't be loaded. */
  private load(language: string): Observable<boolean> {
    // `use` wouldn't load them again.
    const texts$ = this.texts.inEnglish.has(language) ? this.translation.reload(language) : of(null);
    return texts$.pipe(
      switchMap(() => this.translation.use(language)),
      take(1),
      map(() => {
        this.document.documentElement.lang = language;
        return !this.texts.inEnglish.has(language);
      }),
      catchError((error: unknown) => {
        this.logger.warn(`LocalizationEffects: the texts for ${language} could not be loaded`, { error });
        return of(false);
      }),
    );
  }
}
