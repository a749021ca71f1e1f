/*
 * Reads and changes the user's profile in the workforce product through requests that the shell
 * sends. `ask` makes the requests, and `read` builds on it for GETs, turning a failed request,
 * another status or an unreadable body into null, so its callers check for null instead of
 * catching. `readUnderOverlay` passes such a read through the app's loading service. `setLanguage`
 * uses `ask` directly and therefore rejects if the request itself fails. The service keeps no
 * profile data, so callers pass the address each time.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, appSenderName, pageWindow } from '@frame/contracts';
import { joinUrl, path, timeToRetry } from '@frame/http';
import { AppLoadingService } from '@frame/ui';
import { AuthDataService } from '@session/auth/auth-data.service';
import { LumenoCommon } from '@shell/common';
import { outlineForLog } from '@shell/common/log-outline';
import type { ShellHttpRequest, ShellHttpResponse } from '@shell/common/types';
import { defer, filter, firstValueFrom, from, map, repeat, take, takeUntil, type Observable } from 'rxjs';
import { ShellPageOpener } from '../links/shell-page-opener.service';
import type { SelectorOption } from '../../ui/option-selector/option-selector-modal.component';
import { WorkforceProfilePath } from './workforce-profile-api';

/**
 * Prefix for log messages and loading operations, as in "SettingsPage.getVelquistLanguageList".
 */
const NAME = 'SettingsPage';

export interface WorkforceLanguage {
  id: string;
  name: string;
}

interface WorkforcePreferences {
  localePolicy?: { id: number | string; name: string };
}

const languageIn = (preferences: WorkforcePreferences | null): WorkforceLanguage | null => {
  const language = preferences?.localePolicy;
  // The id may arrive as a number. As a string, 3 matches the "3" of the options from
  // `getLanguages`, which the settings page compares strictly.
  return language ? { id: String(language.id), name: language.name } : null;
};

interface WorkforceProfilePages {
  hasLocationAndJobPreferences: boolean;
  hasWorkPreferences: boolean;
}

/**
 * The user's own profile in the workforce product. Requests go through the shell, which holds the session there;
 * `address` is the company's workforce URL. Any response other than 200 is treated as a failure.
 */
@Injectable({ providedIn: 'root' })
export class WorkforceProfileService {
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly shellPages = inject(ShellPageOpener);

  async getUserName(address: string): Promise<string> {
    const user = await this.read<{ firstName: string; lastName: string }>(address, WorkforceProfilePath.user);
    // An empty name means that the user couldn't be read.
    return user ? `${user.firstName} ${user.lastName}` : '';
  }

  async getLanguages(address: string): Promise<SelectorOption[] | null> {
    const languages = await this.readUnderOverlay<{ id: number | string; name: string }[]>(
      address,
      WorkforceProfilePath.languages,
      'getVelquistLanguageList',
    );
    // Null is passed on, so callers can tell a failed read from an empty list.
    return languages && languages.map(({ id, name }) => ({ value: String(id), label: { value: name } }));
  }

  async getCurrentLanguage(address: string): Promise<WorkforceLanguage | null> {
    return languageIn(
      await this.readUnderOverlay(address, WorkforceProfilePath.preferences, 'getVelquistCurrentLanguage'),
    );
  }

  /** The same, but asks until the workforce product answers or the user signs out. */
  awaitCurrentLanguage(address: string): Observable<WorkforceLanguage> {
    // `defer` sends a new request on each repeat; a plain promise would only repeat its first
    // result. The loop relies on `read` giving null instead of rejecting, since an error would end
    // it. On the first repeat `tries` is 1, so `timeToRetry` counts from 0. Nulls are filtered out
    // after the repeat, and the first language ends the loop.
    return defer(() => this.read<WorkforcePreferences>(address, WorkforceProfilePath.preferences)).pipe(
      map(languageIn),
      repeat({ delay: tries => timeToRetry(this.page, tries - 1) }),
      filter(Boolean),
      take(1),
      takeUntil(this.auth.onLogout()),
    );
  }

  async setLanguage(address: string, id: string): Promise<boolean> {
    const { responseCode } = await this.ask(address, WorkforceProfilePath.language, 'PUT', {
      headers: [{ name: 'Content-Type', value: 'application/json' }],
      body: JSON.stringify({ id }),
    });
    // False means only that success wasn't confirmed, so callers that need certainty have to read
    // the language back.
    return responseCode === 200;
  }

  async getProfilePages(address: string): Promise<WorkforceProfilePages | null> {
    // A missing or empty list makes its page unavailable, while a failed read gives null for both
    // together.
    const resources = await this.read<{ positionResources?: unknown[]; nonPositionBasedResource?: unknown[] }>(
      address,
      WorkforceProfilePath.preferencePages,
      'getVelquistLocationPreferencesResources',
    );
    return (
      resources && {
        hasLocationAndJobPreferences: !!resources.positionResources?.length,
        hasWorkPreferences: !!resources.nonPositionBasedResource?.length,
      }
    );
  }

  async canSyncSchedule(address: string): Promise<boolean> {
    const toggles = await this.read<{ ESSPhoneCalendarSync?: boolean }>(
      address,
      WorkforceProfilePath.toggles,
      'getVelquistReleaseToggles',
    );
    // A missing toggle and a failed read both count as switched off.
    return toggles?.ESSPhoneCalendarSync ?? false;
  }

  /** Opens a page of the user's profile in the shell. */
  openPage(address: string, segment: string, title: string): void {
    const url = joinUrl(address, WorkforceProfilePath.page, path`${segment}`);
    this.shellPages.open({ id: `vlq.userProfile.${segment}`, label: title, url });
  }

  private readUnderOverlay<Answer>(address: string, target: string, operation: string): Promise<Answer | null> {
    // `read` resolves even on failure, so this stream emits one value, possibly null, and then
    // completes.
    const answer$ = from(this.read<Answer>(address, target, operation));
    return firstValueFrom(this.appLoading.watchObservable(answer$, `${NAME}.${operation}`));
  }

  private async read<Answer>(address: string, target: string, operation?: string): Promise<Answer | null> {
    try {
      const answer = await this.ask(address, target, 'GET');
      // The operation also controls logging. Without one, as in the repeated reads of
      // `awaitCurrentLanguage`, neither the answer nor an unexpected status is logged.
      if (operation) this.logger.debug(`${NAME}: ${operation}`, { context: outlineForLog(answer) });
      // Parsed inside the `try`, so a malformed body ends as null as well. The type is only
      // asserted; nothing checks the shape at run time.
      if (answer.responseCode === 200) return JSON.parse(answer.body) as Answer;
      if (operation) this.logger.error(`${NAME}: ${operation} responseCode: ${answer.responseCode}`);
    } catch (error) {
      // Logged with or without an operation, so repeated tries that throw each leave a warning.
      this.logger.warn(`${NAME}: the workforce product has not answered ${target}`, { error });
    }
    return null;
  }

  private async ask(
    address: string,
    target: string,
    method: string,
    configData?: ShellHttpRequest['configData'],
  ): Promise<ShellHttpResponse> {
    // The status is left to the callers, and errors pass through: `read` catches them,
    // `setLanguage` doesn't.
    const url = joinUrl(address, target);
    return (await LumenoCommon.DATA.httpRequest(this.page, this.sender, { url, method, configData })).data;
  }
}
