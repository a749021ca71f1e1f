/*
 * Asks for the menu with a single GET request and returns the parsed answer; trying again after a
 * failure is left to the caller.
 */
import { type NavMenu, USER_MENU_PATH } from './user-menu-api';

interface UserMenuClientOptions {
  /** Without a slash at its end. */
  gatewayUrl: string;
  authToken?: string;
  /**
   * If missing or empty, the browser's language is used, then en-US.
   */
  language?: string;
  applicationName: string;
}

/** Loads the user's menu from the gateway's navigation service. */
export class UserMenuClient {
  constructor(private readonly options: UserMenuClientOptions) {}

  async getGlobalMenu(): Promise<NavMenu[]> {
    const { gatewayUrl, authToken = '', language, applicationName } = this.options;
    const answer = await fetch(gatewayUrl + USER_MENU_PATH + applicationName, {
      method: 'GET',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${authToken}`,
        'Accept-Language': language || navigator.language || 'en-US',
      },
    });
    // An answer such as 503 does not make fetch reject, so it is turned into an error here.
    if (!answer.ok) throw new Error(answer.statusText);
    return (await answer.json()) as NavMenu[];
  }
}
