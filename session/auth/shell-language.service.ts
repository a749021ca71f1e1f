import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { LanguageService } from '@frame/language';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { DataKeys } from '@shell/common/constants';
import { b64EncodeJSON } from '@shell/common/utilities';
import { firstValueFrom } from 'rxjs';
import { AuthDataService } from './auth-data.service';

/** Tells the shell's pages the language of the signed-in user. */
@Injectable({ providedIn: 'root' })
export class ShellLanguageService {
  private readonly eventBus = inject(EventBusService);
  private readonly logger = inject(LoggerService);
  private readonly auth = inject(AuthDataService);
  private readonly languages = inject(LanguageService);

  /** Returns false if the shell couldn't store it: the drawer and the footer's tabs then keep the old language. */
  async store(): Promise<boolean> {
    try {
      const tag = (await firstValueFrom(this.auth.getUserLanguageTag())) ?? (await this.languages.getDeviceLanguage());
      const { language, region } = new Intl.Locale(tag).maximize();
      const value = b64EncodeJSON({ locale: `${language}_${region}` });
      const data = { key: DataKeys.COMMON.i18n, value };
      await firstValueFrom(this.eventBus.postSuccessResponseMessage(EventBusAction.SetUserData, data));
      return true;
    } catch (error) {
      this.logger.warn('ShellLanguageService: the shell does not know the user’s language', { error });
      return false;
    }
  }
}
