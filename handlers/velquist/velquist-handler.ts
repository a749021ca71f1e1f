import { WORKFORCE_SIGNED_OUT_KEY, clearCookies } from '@plugins/web-session';
import { markStarted, type ProductHandler } from '@shell/chrome/handler-loader';
import { Logger } from '@shell/chrome/logger';
import type { MenuModule } from '@shell/chrome/menu-model';
import { DataKeys, FireEvents, Products } from '@shell/common/constants';
import type { LumenoTenantAttributes } from '@shell/common/lumeno-tenant';
import type { EventBusMessage, ShellHttpResponse, StoredTenant } from '@shell/common/types';
import { b64DecodeText } from '@shell/common/utilities';
import { buildMenuModule, type ProductTexts, type TenantContext, type WorkforceMenu } from './menu-conversion';
import { vlqConst } from './vlq-const';

const { HANDLER } = vlqConst;
/** How long to wait for the sign-out request before the cookies are deleted, in milliseconds. */
const LOGOUT_TIMEOUT = 1000;

/** Brings the workforce product's menu into the drawer and looks after that product's session and push token. */
export class VelquistHandler implements ProductHandler {
  private page!: Window;
  private tenant: TenantContext = { products: [], vanityUrl: '' };
  private texts: ProductTexts = {};
  private keepAliveTimer?: ReturnType<typeof setInterval>;
  /** A push token that came before the company was known. */
  private heldPushToken: EventBusMessage | null = null;

  private get shell() {
    return this.page.LumenoCommon;
  }

  async initHandler(page: Window): Promise<void> {
    this.page = page;
    try {
      await this.shell.zuvReady(page);
    } catch {
      return Logger.error('ZUV Ready failed to fire within the Velquist Handler.');
    }
    Logger.info('ZUV Ready has fired with the Velquist Handler.');
    Logger.info(`bootstrapping ${HANDLER}`);
    markStarted(page, HANDLER);
    this.shell.UTIL.listenToZUVEvent(event => this.handleZUVEvent(event));
    const key = vlqConst.GLOBAL_PROP_FCM_TOKEN;
    this.shell.DATA.getGlobalDataSubscription(page, HANDLER, { key }).catch(() => undefined);
  }

  handleZUVEvent({ detail: message }: CustomEvent<EventBusMessage | null>): void {
    switch (message?.action) {
      case FireEvents.GET_MENU_ITEMS:
        return this.menuRequest(message.data as StoredTenant);
      case FireEvents.SIGNOUT:
        Logger.info('Velquist Handler received request to sign out.');
        return void this.signout();
      case FireEvents.RUN_VLQ_KEEP_ALIVE:
        Logger.info('Velquist Handler received request to keep session alive.');
        return this.handleKeepAlive(true);
      case FireEvents.ON_RESUME:
        Logger.info('Velquist Handler received response that App is back in foreground.');
        return this.handleKeepAlive(true);
      case FireEvents.ON_PAUSE:
        Logger.info('Velquist Handler received response that App was sent to background.');
        return this.handleKeepAlive(false);
      case FireEvents.GET_GLOBAL_DATA_SUB_RESPONSE:
        return this.pushTokenReported(message);
    }
  }

  // Menu

  /** Remembers the company and answers with its menu, if it has the workforce product. */
  menuRequest(tenant: StoredTenant | undefined): void {
    const isFirst = !this.tenant.products.length;
    this.tenant = { products: tenant?.products ?? [], vanityUrl: findAddress(tenant) };
    if (this.heldPushToken) this.pushTokenReported(this.heldPushToken);
    // The drawer doesn't wait for this answer, and would take it for another product's failure.
    if (!this.tenant.products.includes(Products.VELQUIST)) return;
    // Later, the shell tells when the app is in the foreground again.
    if (isFirst) this.handleKeepAlive(true);
    if (this.tenant.vanityUrl) void this.fetchMenu();
    else this.sendMenu(null);
  }

  async fetchMenu(): Promise<void> {
    let answer: ShellHttpResponse;
    try {
      answer = await this.request('GET', vlqConst.menuItemsEndpoint);
    } catch (failure) {
      Logger.error('ERROR - Parsing http results has failed for menu api.', failure);
      return this.sendMenu(null);
    }
    await this.parseMenuRequest(answer);
  }

  async parseMenuRequest({ responseCode, body }: ShellHttpResponse): Promise<true> {
    Logger.info(`Velquist Menu Items Response Code - ${responseCode}`);
    if (responseCode !== vlqConst.SUCCESS) {
      Logger.warn(`${HANDLER} ${FireEvents.GET_MENU_ITEMS} failed over http.`);
      this.sendMenu(null);
      return true;
    }
    Logger.info('Got Velquist menu items');
    try {
      const module = await this.formatMenuItems(JSON.parse(body) as WorkforceMenu);
      this.sendMenu(module);
    } catch (error) {
      Logger.error(`ERROR - ${FireEvents.MENU_ITEMS_RESP}`, error);
      this.sendMenu(null);
    }
    return true;
  }

  /** Converts the menu after loading the product's texts. If that fails, uses the texts it has. */
  async formatMenuItems(menu: WorkforceMenu): Promise<MenuModule> {
    try {
      const { responseCode, body } = await this.request('GET', `${vlqConst.propertyEndpoint}EN-US`);
      if (responseCode === vlqConst.SUCCESS) {
        Logger.info('Got Velquist property items');
        this.texts = (JSON.parse(body) as Record<string, ProductTexts>)[vlqConst.propertyFileName] ?? {};
      } else Logger.info(`Property api status code was ${responseCode}, Using default locale values.`);
    } catch (failure) {
      Logger.error('failed to grab locale info for velquist menu item headers. Using default locale values.', failure);
    }
    return buildMenuModule(menu, this.tenant, this.texts);
  }

  /** Null tells the drawer that the menu can't be loaded. */
  private sendMenu(module: MenuModule | null): void {
    this.shell.DATA.sendMenuItems(this.page, HANDLER, module).catch(() => undefined);
  }

  // Session

  /** The first request goes out after one full period. */
  keepSessionAlive(): void {
    clearInterval(this.keepAliveTimer);
    this.keepAliveTimer = setInterval(() => {
      if (!this.tenant.vanityUrl) return;
      Logger.info('keep alive ping ran...');
      this.request('GET', vlqConst.sessionResetEndpoint).catch(() => undefined);
    }, vlqConst.SESSION_KEEP_ALIVE_INTERVAL);
  }

  handleKeepAlive(isOn: boolean): void {
    if (isOn) this.keepSessionAlive();
    else clearInterval(this.keepAliveTimer);
  }

  /** Ends the product's web session and deletes its tokens. Always answers, because the drawer waits for it. */
  async signout(): Promise<void> {
    this.handleKeepAlive(false);
    // Delete the tokens without waiting for the server: the next user may sign in at any time.
    this.shell.DATA.deleteUserData(this.page, HANDLER, { key: DataKeys.VLQ.tokens }).catch(() => undefined);
    const isCompanyKnown = this.tenant.products.length > 0;
    if (this.tenant.vanityUrl || !isCompanyKnown) await this.endWebSession();
    this.shell.APP_FLOW.signoutResponse(this.page, HANDLER).catch(() => undefined);
  }

  /** The session is kept in cookies. Deleting them ends it even if the server can't be reached. */
  private async endWebSession(): Promise<void> {
    // If the app is closed before the cookies are deleted, the sign-in finds this mark and deletes them.
    const mark = { key: WORKFORCE_SIGNED_OUT_KEY, value: btoa(WORKFORCE_SIGNED_OUT_KEY) };
    if (!this.tenant.products.includes(Products.TOV)) {
      this.shell.DATA.setGlobalData(this.page, HANDLER, mark).catch(() => undefined);
    }
    const logout = this.tenant.vanityUrl && this.request('GET', vlqConst.logoutEndpoint).catch(() => undefined);
    await Promise.race([logout, new Promise(resolve => setTimeout(resolve, LOGOUT_TIMEOUT))]);
    await clearCookies(this.page).catch(failure => Logger.error(`[${HANDLER}]: the cookies stay`, failure));
  }

  // Push token

  private pushTokenReported(message: EventBusMessage): void {
    const { key } = (message.data ?? {}) as { key?: string };
    if (key !== vlqConst.GLOBAL_PROP_FCM_TOKEN) return;
    this.heldPushToken = this.tenant.products.length ? null : message;
    // The main product registers the device by itself, and sends the notifications of both.
    if (this.heldPushToken || this.tenant.products.includes(Products.TOV)) return;
    Logger.info(`[${HANDLER}]: fcm register global data subscription fired`);
    void this.fcmRegisterWithPZR(message);
  }

  /** Registers the device for the product's notifications. The token is never logged. */
  async fcmRegisterWithPZR({ data }: EventBusMessage): Promise<void> {
    Logger.info(`[${HANDLER}]: fcm register started`);
    const { value } = (data ?? {}) as { value?: string };
    if (!value || !this.tenant.vanityUrl) return;
    Logger.info(`[${HANDLER}]: fcm register proceeding with device info`);
    const token = this.shell.UTIL.b64DecodeStr(value);
    const device = await this.shell.UTIL.getDeviceInfo(this.page, HANDLER).catch(() => null);
    if (!device) return;
    Logger.info(`[${HANDLER}]: fcm register device info request success now registering with pzr`);
    const body = JSON.stringify({ type: 'FCM', value: token, appInstanceId: device.data.app.appInstanceId });
    try {
      const { responseCode } = await this.request('PUT', vlqConst.mobilePushTokenEndPoint, body);
      if (responseCode < 200 || responseCode > 299) throw new Error(`The server answered ${responseCode}.`);
      Logger.info(`[${HANDLER}]: fcm register SUCCESS`);
    } catch {
      Logger.error(`[${HANDLER}]: fcm register failure`);
    }
  }

  /** Sends the request through the shell, which has the session's cookies. */
  private async request(method: string, path: string, body?: string): Promise<ShellHttpResponse> {
    const url = this.tenant.vanityUrl + path;
    const request = { url, method, ...(body !== undefined && { configData: { body } }) };
    return (await this.shell.DATA.httpRequest(this.page, HANDLER, request)).data;
  }
}

export const handler = new VelquistHandler();

function findAddress(tenant: StoredTenant | undefined): string {
  try {
    const { velquist } = JSON.parse(b64DecodeText(tenant?.attributes ?? '')) as LumenoTenantAttributes;
    return velquist?.vanityUrl.replace(/\/$/, '') ?? '';
  } catch {
    return '';
  }
}
