import { DOCUMENT, inject, Injectable } from '@angular/core';
import { userLocaleCode$ } from '@frame/contracts/injection-tokens';
import { LoggerService } from '@frame/contracts/logger';
import { navIsReady$ } from '@frame/navigation/nav-is-ready';
import { createEffect } from '@ngrx/effects';
import { catchError, combineLatest, EMPTY, switchMap, tap } from 'rxjs';
import { LanguageService } from './language.service';
import { DEFAULT_LANGUAGE } from './supported-languages';
import { englishTexts } from './translation-table';
import { TranslationService } from './translation.service';

/** Starts with the built-in English texts, then uses the user's language once it is known. */
@Injectable()
export class LocalizationEffects {
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly languages = inject(LanguageService);
  private readonly userLocaleCode$ = inject(userLocaleCode$);
  private readonly navIsReady$ = inject(navIsReady$);
  private readonly document = inject(DOCUMENT);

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
          return this.translation.use(language).pipe(
            tap(() => (this.document.documentElement.lang = language)),
            catchError((error: unknown) => {
              this.logger.warn(`LocalizationEffects: the texts for ${language} could not be loaded`, { error });
              return EMPTY;
            }),
          );
        }),
      ),
    { dispatch: false },
  );
}
