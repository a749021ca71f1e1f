import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { LanguageService } from '@frame/language';
import { EventBusAction, EventBusService, LumenoCommonHelperService } from '@shell/common/client';
import { DataKeys } from '@shell/common/constants';
import { b64EncodeJSON } from '@shell/common/utilities';
import { firstValueFrom } from 'rxjs';
import { AuthDataService } from './auth-data.service';

interface StoredLanguage {
  /** Such as "fr_CA". */
  locale: string;
  /** False if it was the device's. */
  isUsersOwn?: boolean;
}

/** Tells the shell's pages the language of the signed-in user. */
@Injectable({ providedIn: 'root' })
export class ShellLanguageService {
  private readonly eventBus = inject(EventBusService);
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly languages = inject(LanguageService);
  private readonly shellData = inject(LumenoCommonHelperService);

  /** Null if there is none, or if the shell doesn't answer. */
  async read(): Promise<StoredLanguage | null> {
    return firstValueFrom(this.shellData.getUserData<StoredLanguage>(DataKeys.COMMON.i18n)).catch(() => null);
  }

  /** Returns false if the shell couldn't store it: the drawer and the footer's tabs then keep the old language. */
  async store(): Promise<boolean> {
    try {
      const tag = await firstValueFrom(this.auth.getUserLanguageTag());
      // Without the main product, no token says which language the user has. It stays as they last chose it here.
      if (!tag && (await this.read())?.isUsersOwn) return true;
      const { language, region } = new Intl.Locale(tag ?? (await this.languages.getDeviceLanguage())).maximize();
      const stored: StoredLanguage = { locale: `${language}_${region}`, isUsersOwn: !!tag };
      const value = b64EncodeJSON(stored);
      const data = { key: DataKeys.COMMON.i18n, value };
      await firstValueFrom(this.eventBus.postSuccessResponseMessage(EventBusAction.SetUserData, data));
      return true;
    } catch (error) {
      this.logger.warn('ShellLanguageService: the shell does not know the user’s language', { error });
      return false;
    }
  }
}
