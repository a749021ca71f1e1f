import { Injectable, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { GatewayClient, UnconfirmedError, timeToRetry } from '@frame/http';
import { TranslationService, pelloraToIsoCultureCodes, supportedLanguages } from '@frame/language';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { ShellLanguageService } from '@session/auth/shell-language.service';
import { Observable, filter, finalize, map, merge, retry, switchMap, take, takeUntil, tap } from 'rxjs';
import type { SelectorOption } from '../../ui/option-selector/option-selector-modal.component';
import { unlessDone } from '../http/record-writes';
import { getUserPreferenceLanguages } from '../state/core.slice';
import { USER_PREFERENCES_PATH, type LanguageChoice, type UserPreferences } from './user-preferences-api';

/** The user's language in the main product, for this app and all others. */
@Injectable({ providedIn: 'root' })
export class LanguagePreferenceService {
  private readonly gateway = inject(GatewayClient);
  private readonly auth = inject(AuthDataService);
  private readonly shellLanguage = inject(ShellLanguageService);
  private readonly page = inject(pageWindow);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly languages = inject(Store).selectSignal(getUserPreferenceLanguages);

  private readonly appLanguage = toSignal(inject(TranslationService).currentLang$);
  private readonly shownCode = toSignal(this.auth.getLegacyPelloraLanguageCode(), { initialValue: null });
  /** Whether the response to the last choice was lost, so that the server may have another language than the page. */
  private readonly isUnconfirmed = signal(false);

  /** Null while the server's language is unknown: any can then be chosen, also the one on the page. */
  readonly currentCode = computed(() => (this.isUnconfirmed() ? null : this.shownCode()));
  readonly options = computed(() => this.languages().map(optionOf));
  readonly currentLabel = computed(() => getLanguageCultureDesc(this.options(), this.shownCode()));

  load(): Observable<UserPreferences> {
    return this.gateway.get(USER_PREFERENCES_PATH, { retry: false });
  }

  /**
   * Saves the language before showing it, so that the user finds the same language everywhere. Every app reads it from
   * the token at startup, so the tokens are renewed, too.
   */
  choose(language: string): Observable<void> {
    const choice: LanguageChoice = { language };
    const isSaved$ = this.load().pipe(map(saved => saved.language === language));
    return unlessDone(this.gateway.put(USER_PREFERENCES_PATH, choice), isSaved$).pipe(
      tap({
        error: error => {
          if (error instanceof UnconfirmedError) this.askServer();
        },
      }),
      switchMap(() => this.show(language)),
    );
  }

  private show(language: string): Observable<void> {
    return this.renewTokens().pipe(
      map(() => {
        this.isUnconfirmed.set(false);
        this.auth.updateLanguagePreference(language, getLanguageCultureDesc(this.options(), language));
        if (this.runningInLumeno) void this.tellShell();
      }),
    );
  }

  /** As soon as there is a connection, shows the language that the server has. */
  private askServer(): void {
    this.isUnconfirmed.set(true);
    this.load()
      .pipe(
        retry({ delay: (_error, failures) => timeToRetry(this.page, failures - 1) }),
        filter(() => this.isUnconfirmed()),
        switchMap(({ language }) => this.show(language)),
        takeUntil(this.auth.onLogout()),
        finalize(() => this.isUnconfirmed.set(false)),
      )
      .subscribe();
  }

  /** Whether the app is in this language of the workforce product, which gives languages names but no codes. */
  isShown(name: string): boolean {
    const code = codeNamed(name);
    return !!code && cultureOf(code) === this.appLanguage();
  }

  /** For users who have chosen their language in the workforce product. */
  showLanguageNamed(name: string): void {
    const code = codeNamed(name);
    if (!code) return;
    this.auth.updateLanguagePreference(code, name);
    void this.tellShell();
  }

  /** Without the main product, the app forgets the user's language when another page replaces it. The shell keeps it. */
  async takeFromShell(): Promise<void> {
    const code = (await this.shellLanguage.read())?.locale.replace('_', '-');
    if (code && code !== this.appLanguage()) this.auth.updateLanguagePreference(code);
  }

  /** If the shell can't store the language, the app tries once more: the drawer and tabs would keep the old one. */
  private async tellShell(): Promise<void> {
    if (await this.shellLanguage.store()) return;
    timeToRetry(this.page, 0)
      .pipe(takeUntil(this.auth.onLogout()))
      .subscribe(() => void this.shellLanguage.store());
  }

  private renewTokens(): Observable<unknown> {
    return new Observable(subscriber => {
      merge(this.auth.onAuthTokenRefreshSuccess(), this.auth.onAuthTokenRefreshFail())
        .pipe(take(1))
        .subscribe(subscriber);
      this.auth.keepSessionAlive();
    });
  }
}

/** Some servers write "en_US". */
const cultureOf = (code: string): string => pelloraToIsoCultureCodes[code] ?? code.replace('_', '-');

/** If the app doesn't support the language of that region, it takes the language alone. */
const codeNamed = (name: string): string | undefined => codeOf(name) ?? codeOf(name.replace(/\s*\(.*/, ''));

/** The code of a supported language by its own or its English name: "Français (Canada)" is "fr-CA". */
const codeOf = (name: string): string | undefined =>
  Object.keys(supportedLanguages).find(code =>
    [code, 'en'].some(language => nameIn(language, code).toLowerCase() === name.toLowerCase()),
  );

const nameIn = (language: string, code: string): string =>
  new Intl.DisplayNames([language], { type: 'language', languageDisplay: 'standard' }).of(code) ?? code;

/** Each language is listed under its own name, so that all users find theirs. */
function optionOf(code: string): SelectorOption {
  const culture = cultureOf(code);
  const name = nameIn(culture, culture);
  return {
    value: code,
    label: { value: name.charAt(0).toLocaleUpperCase(culture) + name.slice(1) },
    language: culture,
  };
}

/** The language's name in the list of options, or its own name until the list has loaded. */
export const getLanguageCultureDesc = (options: readonly SelectorOption[], code: string | null): string =>
  (code && (options.find(({ value }) => value === code) ?? optionOf(code)).label.value) || '';
