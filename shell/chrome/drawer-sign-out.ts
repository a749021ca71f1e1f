import { INTERVAL, READY_TIMEOUT, Webviews } from '@shell/common/constants';
import { hasStarted } from './handler-loader';

/** Lets every handler sign its product out, then opens the sign-in. */
export class DrawerSignOut {
  /** How many handlers haven't signed their product out yet. */
  private awaitedSignOuts = 0;
  private signOutTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly page: Window) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  async signout(page: Window, sender: string, userInitiated: boolean): Promise<void> {
    if (this.awaitedSignOuts) return;
    this.awaitedSignOuts = page.zuvHandlers.filter(name => hasStarted(page, name)).length;
    const hasHandlers = this.awaitedSignOuts > 0;
    clearTimeout(this.signOutTimer);
    this.signOutTimer = setTimeout(() => this.goToSignIn(), READY_TIMEOUT * INTERVAL);
    await this.shell.APP_FLOW.signout(page, sender, { userInitiated });
    if (!hasHandlers) this.goToSignIn();
  }

  updateRespCounter(): void {
    if (this.awaitedSignOuts && --this.awaitedSignOuts === 0) this.goToSignIn();
  }

  private goToSignIn(): void {
    clearTimeout(this.signOutTimer);
    this.awaitedSignOuts = 0;
    void this.shell.NAV.goToAuthflow(this.page, Webviews.NAVBAR);
  }
}
