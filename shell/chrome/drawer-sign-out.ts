/*
 * Counts the handlers that still have to sign their product out, and opens the sign-in when the
 * count reaches zero or a timer runs out first. A sign-out sets both the count and the timer, each
 * response takes one off, and opening the sign-in resets both, so that a later sign-out can begin.
 * If the main handler hasn't started, its tokens are deleted here, and the finished deletion
 * counts as one more response.
 */
import { INTERVAL, READY_TIMEOUT, Webviews } from '@shell/common/constants';
import { LumenoStorageKey } from '@shell/common/storage-keys';
import { b64EncodeAnyJSON } from '@shell/common/utilities';
import { hasStarted } from './handler-loader';
import { Logger } from './logger';

const MAIN_HANDLER = 'tovira-handler';
const TOKEN_KEYS = [LumenoStorageKey.TOV_AUTH_TOKENS, LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS];

/** Lets every handler sign its product out, then opens the sign-in. */
export class DrawerSignOut {
  /** How many handlers haven't signed their product out yet. */
  private awaitedSignOuts = 0;
  private signOutTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly page: Window) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  get isPending(): boolean {
    return this.awaitedSignOuts > 0;
  }

  async signout(page: Window, sender: string, userInitiated: boolean): Promise<void> {
    if (this.awaitedSignOuts) return;
    this.awaitedSignOuts = page.zuvHandlers.filter(name => hasStarted(page, name)).length;
    const isMainHandlerMissing = !hasStarted(page, MAIN_HANDLER);
    // The deletion below holds a place of its own. With one started handler and the main one
    // missing, the count is 2, so that handler's response alone can't open the sign-in while
    // tokens are still being deleted.
    if (isMainHandlerMissing) this.awaitedSignOuts++;
    clearTimeout(this.signOutTimer);
    this.signOutTimer = setTimeout(() => this.goToSignIn(), READY_TIMEOUT * INTERVAL);
    await this.shell.APP_FLOW.signout(page, sender, { userInitiated });
    if (!isMainHandlerMissing) return;
    await this.deleteTokens().catch(error => Logger.error('Navbar - the tokens could not be deleted.', error));
    this.updateRespCounter();
  }

  /** Does what the main product's handler does, which loads last. Otherwise, the sign-in would go on with the tokens. */
  private async deleteTokens(): Promise<void> {
    const [canUnlockAgain, ...records] = await Promise.all(
      [LumenoStorageKey.LOCAL_AUTH_ENABLED, ...TOKEN_KEYS].map(key => this.read(key)),
    );
    const writes = TOKEN_KEYS.map((key, index) => {
      const { refreshToken = null } = (records[index] ?? {}) as { refreshToken?: unknown };
      // The refresh token survives only if the stored setting is exactly true; a missing setting
      // deletes it as well.
      const tokens = { accessToken: null, refreshToken: canUnlockAgain === true ? refreshToken : null, idToken: null };
      const value = b64EncodeAnyJSON(tokens);
      return records[index] && this.shell.DATA.setUserData(this.page, Webviews.NAVBAR, { key, value });
    });
    await Promise.all(writes);
  }

  private async read(key: string): Promise<unknown> {
    const { data } = await this.shell.DATA.getUserData(this.page, Webviews.NAVBAR, { key });
    return data.value ? this.shell.UTIL.b64DecodeJSON(data.value) : null;
  }

  updateRespCounter(): void {
    // A response that comes after the timer has fired finds 0 and is ignored.
    if (this.awaitedSignOuts && --this.awaitedSignOuts === 0) this.goToSignIn();
  }

  private goToSignIn(): void {
    clearTimeout(this.signOutTimer);
    this.awaitedSignOuts = 0;
    void this.shell.NAV.goToAuthflow(this.page, Webviews.NAVBAR);
  }
}
