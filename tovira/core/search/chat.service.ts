import { Injectable, inject } from '@angular/core';
import { appSenderName, pageWindow } from '@frame/contracts';
import { query } from '@frame/http';
import { LumenoCommon } from '@shell/common';
import { DataKeys } from '@shell/common/constants';
import { ShellPageOpener } from '../links/shell-page-opener.service';

interface ChatPreferences {
  success: boolean;
  result: {
    userId?: string;
    /** The second name is misspelled in the API. */
    preferences?: { chat_enabled?: boolean; one_1_chat_disbled?: boolean };
    blocked?: boolean;
  } | null;
}

/**
 * Checks whether the user can chat with somebody in the messaging product, and opens the chat. Works only inside the
 * shell.
 */
@Injectable({ providedIn: 'root' })
export class ChatService {
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private readonly shellPages = inject(ShellPageOpener);

  /** @param address the company's URL in the messaging product */
  async getEmployeeChatPermission(address: string, employeeId: string): Promise<ChatPreferences> {
    const key = DataKeys.VOCORA.tokens;
    const { value } = (await LumenoCommon.DATA.getUserData(this.page, this.sender, { key })).data;
    if (!value) throw new Error(`SearchPage: get ${key} failed.`);
    const access = LumenoCommon.UTIL.b64DecodeJSON<{ token: string }>(value);
    const { data } = await LumenoCommon.DATA.httpRequest(this.page, this.sender, {
      url: `${address}/core-svc/user/chat/preferences`,
      method: 'POST',
      configData: {
        headers: [
          { name: 'x-zuv-auth-access', value: `Bearer ${access.token}` },
          { name: 'Content-Type', value: 'application/json' },
        ],
        body: JSON.stringify({ employeeId, ...access }),
      },
    });
    return JSON.parse(data.body) as ChatPreferences;
  }

  navigateToChatPage(address: string, label: string, result: ChatPreferences['result']): void {
    this.shellPages.open({ id: 'vocora.chat', label, url: `${address}/chat${query({ userId: result?.userId })}` });
  }
}
