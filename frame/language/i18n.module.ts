/*
 * Wires the translation library into an app. Importing the module registers the store slice for
 * loading errors, while `forRoot` also provides the library's loader, parser and missing-key
 * handler and the stream that tells when translations are ready. The slice needs a store that the
 * app provides itself.
 */
import { InjectionToken, NgModule, type ModuleWithProviders, type Type } from '@angular/core';
import { provideState } from '@ngrx/store';
import {
  MissingTranslationHandler,
  provideTranslateService,
  TranslateLoader,
  TranslateParser,
} from '@ngx-translate/core';
import { of, type Observable } from 'rxjs';
import { BracePlaceholderParser } from './brace-placeholder-parser';
import { i18nFeature } from './i18n.slice';
import { MissingKeyHandler } from './missing-key-handler';
import { EmptyTranslationLoader } from './translate-loaders';

/** Emits true once translations are ready. */
export const I18N_READY$ = new InjectionToken<Observable<boolean>>('I18N_READY$');

/**
 * Each class given here must be injectable by itself, because `forRoot` only refers to it.
 */
interface I18nConfiguration {
  loader?: Type<TranslateLoader>;
  parser?: Type<TranslateParser>;
  missingTranslationHandler?: Type<MissingTranslationHandler>;
  /** Returns the stream for `I18N_READY$`. Can use `inject()`. */
  ready?: () => Observable<boolean>;
}

@NgModule({ providers: [provideState(i18nFeature)] })
export class I18nModule {
  static forRoot(configuration: I18nConfiguration = {}): ModuleWithProviders<I18nModule> {
    // Without a configuration no file is loaded, and the ready stream emits true at once.
    const {
      loader = EmptyTranslationLoader,
      parser = BracePlaceholderParser,
      missingTranslationHandler = MissingKeyHandler,
      ready = () => of(true),
    } = configuration;
    // `useExisting` shares one instance between the library's token and the class.
    // LocalizationEffects relies on that: it reads `inEnglish` from the same WebTranslateLoader
    // that the library loads with.
    return {
      ngModule: I18nModule,
      providers: [
        provideTranslateService({
          loader: { provide: TranslateLoader, useExisting: loader },
          parser: { provide: TranslateParser, useExisting: parser },
          missingTranslationHandler: { provide: MissingTranslationHandler, useExisting: missingTranslationHandler },
        }),
        { provide: I18N_READY$, useFactory: ready },
      ],
    };
  }
}
