import { inject, Injectable } from '@angular/core';
import type { LocalizedString, TranslationParams } from '@frame/contracts/localized-string';
import { getValue, TranslateLoader, TranslateParser, TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  catchError,
  distinctUntilChanged,
  map,
  of,
  startWith,
  switchMap,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { MissingKeyHandler } from './missing-key-handler';
import type { TranslationTable } from './translation-table';

interface TableChange {
  lang: string;
  translations: TranslationTable;
}

/** The app's texts in the current language, or in the default one if it lacks a text. */
@Injectable({ providedIn: 'root' })
export class TranslationService {
  private readonly translate = inject(TranslateService);
  private readonly loader = inject(TranslateLoader);
  private readonly parser = inject(TranslateParser);
  private readonly missingKeys = inject(MissingKeyHandler);
  private readonly requestedLang = new BehaviorSubject<string | null>(null);

  /** The language that `use` was last called with. Null at first. */
  readonly currentLang$ = this.requestedLang.asObservable();

  /** Emits each time a language's texts are set or merged. */
  readonly onTranslationChange = this.translate.onTranslationChange as Observable<TableChange>;

  get currentLang(): string | undefined {
    return this.translate.getCurrentLang() ?? undefined;
  }

  /** Sets the language for keys that the current language lacks. */
  setDefaultLang(language: string): void {
    this.translate.setFallbackLang(language);
  }

  /** Switches the language and loads its texts the first time. Emits when this is done. */
  use(language: string): Observable<unknown> {
    const done = this.translate.use(language);
    this.requestedLang.next(language);
    return done;
  }

  /** Loads a language's texts again. Emits when this is done. Until then, the old ones stay. */
  reload(language: string): Observable<unknown> {
    return this.getTranslation(language).pipe(
      take(1),
      tap(table => this.setTranslation(language, table)),
    );
  }

  setTranslation(language: string, table: TranslationTable, merge = false): void {
    this.translate.setTranslation(language, table, merge);
  }

  /** Adds texts to a language. */
  setLocale(language: string, table: TranslationTable): void {
    this.setTranslation(language, table, true);
  }

  /** The texts of any language. @public */
  getTranslation(language: string): Observable<TranslationTable> {
    return this.loader.getTranslation(language) as Observable<TranslationTable>;
  }

  /** A text of the given table with its parameters filled in, or the key if there is none. @public */
  getParsedResult(table: TranslationTable, key: string, params?: TranslationParams): string {
    const text = getValue(table, key);
    return typeof text === 'string' ? (this.parser.interpolate(text, params) ?? text) : key;
  }

  /** The current text. In templates and computed signals, it updates when the language changes. */
  instant(key: string, params?: TranslationParams): string {
    return this.translate.instant(key, params);
  }

  /** Like `instant`, but returns the fallback text for a missing key. */
  shownText(key: string, params?: TranslationParams): string {
    return this.translate.hasTranslationKey(key) ? this.instant(key, params) : this.missingKeys.fallbackText(key);
  }

  /** Emits the text, and again when it changes with the language or its texts. */
  get(key: string, params?: TranslationParams): Observable<string> {
    return this.currentLang$.pipe(
      switchMap(() => this.onTranslationChange.pipe(startWith(null))),
      switchMap(() =>
        // Fails if the language is still loading and then can't be loaded.
        this.translate.get(key, params).pipe(catchError(() => of(this.instant(key, params)))),
      ),
      map(String),
      distinctUntilChanged(),
    );
  }

  /** The text itself, or its translation in the current language. @public */
  fromLocalizedString(text: LocalizedString | null | undefined): Observable<string | null> {
    if (text?.value) return of(text.value);
    return text?.translationKey ? this.get(text.translationKey, text.interpolateParams) : of(null);
  }

  fromLocalizedStringInstant(text: LocalizedString | null | undefined): string | null {
    if (text?.value) return text.value;
    return text?.translationKey ? this.shownText(text.translationKey, text.interpolateParams) : null;
  }

  /** The browser's language and region, such as "de-AT". @public */
  getBrowserCultureLang(): string | undefined {
    return this.translate.getBrowserCultureLang();
  }
}
