import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AuthDataService } from '@session/auth/auth-data.service';
import { firstValueFrom } from 'rxjs';
import { PzrConnectionService, type PzrConnection } from '../frame/pzr-connection.service';
import { getThroughFrame } from '../library/api-calls';
import { buildOfflinePerson, formatUtcDateAndTime, type PzrOfflinePerson } from '../library/records';
import { database } from '../library/session';
import { PzrPluginService } from '../pzr-plugin.service';
import { FramePath, type PzrPunchSetup } from '../workforce-frame-api';

/** What the phone stores about the signed-in user, so that they can punch even if the app starts without a network. */
@Injectable({ providedIn: 'root' })
export class OfflinePersonService {
  private readonly auth = inject(AuthDataService);
  private readonly connection = inject(PzrConnectionService);
  private readonly plugin = inject(PzrPluginService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);

  async restore(): Promise<PzrOfflinePerson | null> {
    const serverUrl = await firstValueFrom(this.connection.origin$);
    if (!serverUrl) return null;
    const { value: personId } = await database.getGlobalProperty(await this.personIdKey(serverUrl));
    if (!personId || !(await this.plugin.getOfflineUserOrNull(personId, serverUrl))) return null;
    return this.plugin.setOfflineSessionOrNull(personId);
  }

  /**
   * Loads the permissions, the transfers and the last punch from the server. If that fails, the stored ones are used.
   */
  async refresh({ frame, session, signIn }: PzrConnection): Promise<PzrOfflinePerson | null> {
    try {
      const key = await this.personIdKey(session.serverUrl);
      const setup = await getThroughFrame<PzrPunchSetup>(frame.window, session.serverUrl, FramePath.punchSetup);
      const language = await firstValueFrom(this.translation.currentLang$);
      const { date, time } = formatUtcDateAndTime(setup.lastPunch?.punchDtm ?? '', language ? [language] : []);
      const person = buildOfflinePerson(
        session,
        setup.transfers,
        signIn.facps.permissions,
        setup.lastPunch,
        session.mobileExtras.punchLocalAuth,
        setup.lastPunchTime,
        `${date} ${time}`,
      );
      await this.plugin.saveOfflinePerson(person);
      await database.setGlobalProperty(key, person.personId);
      return person;
    } catch (error) {
      this.logger.warn('OfflinePersonService: could not refresh the offline data', { error });
      return this.restore();
    }
  }

  /** The workforce product has its own ids, which only its server knows. */
  private async personIdKey(serverUrl: string): Promise<string> {
    return `PERSON_ID ${serverUrl} ${await firstValueFrom(this.auth.getAccessTokenSubject())}`;
  }
}
