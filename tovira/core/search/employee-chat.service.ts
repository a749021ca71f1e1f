/*
 * Asks the messaging product for permission twice: once for the user, to decide whether chat is
 * offered at all, and again before a chat with one person opens. offerFor has to come first,
 * because it stores the address that the requests and the navigation use. A late answer to a tap
 * is dropped if the user has left the page.
 */
import { Injectable, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { DialogService } from '@frame/ui/dialog.service';
import { outlineForLog } from '@shell/common/log-outline';
import { filter } from 'rxjs';
import { MyselfDataService, type EmployeeRecord } from '../people';
import { type TenantProducts } from '../settings/tenant-products.service';
import { ChatService } from './chat.service';

/** Opens chats with people in the search results. Provided by the search page. */
@Injectable()
export class EmployeeChatService {
  private readonly chat = inject(ChatService);
  private readonly myself = inject(MyselfDataService);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly rememberPage = injectRememberPage();
  private address = '';

  /**
   * Stays false until the user's own permission is confirmed; a refusal or a failed request leaves
   * it unchanged.
   */
  readonly isOffered = signal(false);

  async chatWithEmployee({ id, fullName }: EmployeeRecord): Promise<void> {
    // Taken before the request, because afterwards it would remember whatever page the user has
    // moved to.
    const isPageShown = this.rememberPage();
    try {
      const { success, result } = await this.chat.getEmployeeChatPermission(this.address, id);
      if (!isPageShown()) return;
      // Apart from a missing success, only an explicit refusal counts here: an answer without
      // preferences lets the chat open, whereas checkOwnChat requires chat_enabled to be true.
      if (success !== true || result?.blocked === true || result?.preferences?.one_1_chat_disbled === true) {
        this.dialogs.show(this.translation.instant('mobile.search.noChatPermission', { name: fullName }));
      } else this.chat.navigateToChatPage(this.address, fullName, result);
    } catch (error) {
      this.logger.error(`SearchPage: get employee[${id}] chat permission failed`, { error });
      if (isPageShown()) this.dialogs.show(this.translation.instant('mobile.core.error'));
    }
  }

  /** Checks whether the user may chat, if the company has the messaging product. */
  offerFor({ hasTov, hasVocora, vocoraUrl }: TenantProducts): void {
    // Without both products and an address, no request is made and chat stays unoffered.
    if (!hasTov || !hasVocora || !vocoraUrl) return;
    this.address = vocoraUrl;
    this.myself
      .getMyDefaultId()
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe(id => void this.checkOwnChat(id));
  }

  private async checkOwnChat(id: string): Promise<void> {
    const failure = `SearchPage: get current login employee[${id}] chat permission failed`;
    try {
      const answer = await this.chat.getEmployeeChatPermission(this.address, id);
      const { preferences, blocked } = answer.result ?? {};
      // An empty result leaves preferences undefined, which fails the chat_enabled check, so
      // missing data means that chat isn't offered.
      const mayChat =
        answer.success === true &&
        preferences?.chat_enabled === true &&
        preferences.one_1_chat_disbled !== true &&
        blocked !== true;
      if (mayChat) this.isOffered.set(true);
      else this.logger.warn(failure, { context: outlineForLog(answer) });
    } catch (error) {
      this.logger.error(failure, { error });
    }
  }
}
