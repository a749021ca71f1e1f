/*
 * Runs the message bus and the navigation of the simulated phone. Text from a page enters through
 * receive, which logs it, passes it to the views concerned, and then looks its action up in two
 * tables: one whose results go back as a response, and one for effects without a response. Store
 * writes also trigger notices to the views that watch the key. Sign-in comes first, and closing it
 * loads the other views and starts the page stack, which calls back here to load pages and send
 * messages.
 */
import { WORKFORCE_SIGN_ON_KEY, type WorkforceSignOnMessage } from '@frame/contracts/workforce-api';
import { DataKeys, FireEvents, Products } from '@shell/common/constants';
import type { DeviceInfo, EventBusMessage, StoredTenant, LumenoUser } from '@shell/common/types';
import { encodeJson } from './base64';
import { contentAddress } from './content-address';
import { performRequest } from './http';
import { PageStack, type Direction, type PageItem } from './page-stack';
import type { Phone } from './phone-device';
import { DEVICE } from './plugins/device';
import { isRecord, readMessage, Refusal, textOf, withoutSecrets } from './protocol';
import type { Scope } from './stores';
import { WEB_VIEWS, WEB_VIEW_NAMES, webViewOrigin, type WebViewName } from './web-views';

const SHELL_NAME = 'lumeno';
/**
 * The ids of the web views are 1 to 4, so 0 belongs to none of them.
 */
const SHELL_ID = 0;
/** How long to wait for a page to report whether it has unsaved data, in ms. */
const UNSAVED_DATA_TIMEOUT = 1000;
/**
 * Starts with a slash because productAddress removes one at the end of the address that this is
 * appended to.
 */
const WORKFORCE_HOME = '/pzr/home';

/** The sign-in data for the messaging product: the tokens of another product, as Base64 of JSON. */
type MessagingTokens = Partial<Record<'tov' | 'velquist', { accessToken?: string }>>;
/**
 * The token is either plain text or an object that holds the text in "value". signInToMessaging
 * accepts both.
 */
interface HandedTokens {
  accessToken?: string | { value?: string };
}

/**
 * A view's standing wish to hear about one stored key. The original request is kept because each
 * notice is sent as a response to it, with its requestID.
 */
interface Subscription {
  view: WebViewName;
  scope: Scope;
  key: string;
  request: EventBusMessage;
}

/**
 * What an Answer returns becomes the data of the response. If it throws or its promise rejects,
 * the requester gets success false with the error's message.
 */
type Answer = (data: unknown, from: WebViewName) => object | string | Promise<object | string>;
/**
 * A Reaction sends no response of its own. A Refusal that it throws ends in the log.
 */
type Reaction = (message: EventBusMessage, from: WebViewName) => void;

/**
 * The native shell: it passes messages between the web views, handles those addressed to itself, and controls what is
 * visible.
 */
export class Shell {
  /** The messages that each web view's page has subscribed to. */
  private readonly heard = new Map<WebViewName, Set<string>>();
  private subscriptions: Subscription[] = [];
  /**
   * Held in memory and not in the stores, so a reload of the phone's page resets it.
   */
  private loggerOptions: object = {};
  /**
   * Set while mayLeavePage waits for the content page, and null otherwise, so that an answer
   * nobody waits for has no effect.
   */
  private pendingUnsavedData: ((isUnsaved: boolean) => void) | null = null;
  private messagesSent = 0;
  private readonly pages: PageStack;

  /**
   * The phone's screen must exist before the shell is created, because the back handler is
   * attached to it here.
   */
  constructor(private readonly phone: Phone) {
    this.pages = new PageStack({
      load: item => this.loadContent(item),
      // Messages of the page stack go straight to the content view, whether or not its page has
      // subscribed to them.
      send: (action, data) => this.sendTo('content', action, data),
      changed: (item, depth) => phone.screen.showPage(item, depth),
    });
    phone.screen.onBack = () => void this.goBack();
  }

  /**
   * Begins with sign-in even when the stores still hold a user from an earlier run.
   */
  start(): void {
    this.openSignIn();
  }

  /** Receives a message from a web view's page as text. */
  receive(text: unknown, from: WebViewName): void {
    let message: EventBusMessage;
    try {
      message = readMessage(text, from);
    } catch (error) {
      // A Refusal means that the message is at fault, so it is logged and dropped. Other errors
      // are faults of the program and must surface.
      if (!(error instanceof Refusal)) throw error;
      // Logs just the length: text that couldn't be read as a message can't have its secrets
      // removed by withoutSecrets either.
      return this.phone.log.refused(from, error.message, { length: String(text).length });
    }
    this.phone.log.message(from, message);
    // Comes before the handlers, so a page that sends its list of subscriptions is judged here by
    // its previous list.
    this.broadcast(message);
    const answer = this.answers[message.action];
    // The handler runs at once up to its first await, but the response follows later. A store
    // write is therefore done, and its subscribers are told, before the writer gets its response.
    if (answer) void this.answer(message, from, answer);
    try {
      this.reactions[message.action]?.(message, from);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      this.phone.log.refused(from, error.message, withoutSecrets(message));
    }
  }

  /**
   * A new document starts without the subscriptions of the one it replaces; it has to send its
   * own.
   */
  pageLoaded(view: WebViewName): void {
    this.pageUnloaded(view);
    if (view === 'content') this.pages.documentLoaded();
  }

  pageUnloaded(view: WebViewName): void {
    // Both kinds of subscription go: the actions that the page listens for, and the stored keys
    // that it watches. Otherwise the next page in this view would get messages that it never asked
    // for.
    this.heard.delete(view);
    this.subscriptions = this.subscriptions.filter(subscription => subscription.view !== view);
  }

  reloadDrawer(): void {
    if (!this.phone.screen.isSigningIn) this.phone.screen.load('navbar', this.localPage('navbar'));
  }

  /** Sends an event that concerns the whole app. */
  announce(action: string, data?: object): void {
    const message = this.compose(action, data);
    this.phone.log.message('shell', message);
    this.broadcast(message);
  }

  /** A page gets only what it has subscribed to, even if it has sent the message itself. */
  private broadcast(message: EventBusMessage): void {
    for (const view of WEB_VIEW_NAMES) {
      // A recipient's id overrides subscriptions: with recipientID 3, the content view alone gets
      // the message, even if it hasn't subscribed. A missing id or 0, the shell's own, leaves the
      // choice to the subscriptions.
      const isMeant = message.recipientID ? message.recipientID === WEB_VIEWS[view].id : this.hears(view, message);
      if (isMeant) this.phone.tell(view, { kind: 'message', message });
    }
  }

  private hears(view: WebViewName, { action }: EventBusMessage): boolean {
    return this.heard.get(view)?.has(action) ?? false;
  }

  private readonly answers: Record<string, Answer> = {
    [FireEvents.GET_USER_DATA]: data => this.read('user', data),
    [FireEvents.GET_GLOBAL_DATA]: data => this.read('global', data),
    [FireEvents.SET_USER_DATA]: data => this.write('user', data),
    [FireEvents.SET_GLOBAL_DATA]: data => this.write('global', data),
    [FireEvents.DELETE_USER_DATA]: data => this.remove('user', data),
    [FireEvents.DELETE_GLOBAL_DATA]: data => this.remove('global', data),
    // Without a tenant, the caller gets an empty record instead of null, so it can read the name
    // and the list of products without a check.
    [FireEvents.GET_CURRENT_TENANT]: () => ({
      success: true,
      value: this.phone.stores.tenant ?? { name: '', products: [], attributes: '' },
    }),
    [FireEvents.UPSERT_TENANT]: data => {
      textOf(data, 'name');
      textOf(data, 'attributes');
      if (!Array.isArray((data as StoredTenant).products)) throw new Refusal('The tenant has no list of products.');
      this.phone.stores.setTenant(data as StoredTenant);
      return { success: true };
    },
    [FireEvents.GET_CURR_USER]: () => ({ success: true, value: this.phone.stores.user ?? undefined }),
    [FireEvents.UPSERT_USER]: data => {
      const user = isRecord(data) ? (data as unknown as LumenoUser) : null;
      // The stores recognize a returning user by these ids. A user without any would match no
      // record, and so couldn't get their earlier data back.
      if (!user?.tovID && !user?.velquistID && !user?.vocoraID) throw new Refusal('The user has no id of any product.');
      this.phone.stores.setUser(user);
      return { success: true };
    },
    [FireEvents.GET_DEVICE_INFO]: () => ({ success: true, ...this.deviceInfo() }),
    [FireEvents.GET_VLQ_MOBILE_HEADER]: () => ({
      success: true,
      value: `ZuvLumeno/${APP_VERSION} (${DEVICE[this.phone.settings.platform].platform})`,
    }),
    [FireEvents.HTTP_REQUEST]: async data => encodeJson(await performRequest(data, this.phone.settings.online)),
    // Success means that the browser was asked to open. The response doesn't wait for the page.
    [FireEvents.OPEN_SYSTEM_BROWSER]: data => {
      void this.phone.screen.browse(textOf(data, 'url'), 'Browser');
      return { success: true };
    },
    // The response waits until the user presses a button, and names its key, "positive" or
    // "negative". Without a text for the negative button, the dialog has one button, labelled "OK"
    // by default.
    [FireEvents.CONF_DIALOG]: async data => {
      const {
        title,
        positiveButtonText: positive = 'OK',
        negativeButtonText: negative,
      } = data as Record<string, string>;
      const buttons: Record<string, string> = negative === undefined ? { positive } : { positive, negative };
      return { buttonPressed: await this.phone.screen.ask({ title, message: textOf(data, 'message'), buttons }) };
    },
    getLoggerOptions: () => ({ success: true, ...this.loggerOptions }),
    setLoggerOptions: data => {
      // Replaces all options instead of merging them. Data that is no record resets them.
      this.loggerOptions = isRecord(data) ? data : {};
      return { success: true };
    },
  };

  private readonly reactions: Record<string, Reaction> = {
    [FireEvents.GET_USER_DATA_SUB]: (message, from) => this.subscribe('user', message, from),
    [FireEvents.GET_GLOBAL_DATA_SUB]: (message, from) => this.subscribe('global', message, from),
    [FireEvents.CANCEL_USER_DATA_SUB]: (message, from) => this.unsubscribe('user', message, from),
    [FireEvents.CANCEL_GLOBAL_DATA_SUB]: (message, from) => this.unsubscribe('global', message, from),
    [FireEvents.SUBSCRIBE]: ({ data }, from) => {
      if (!isRecord(data) || !Array.isArray(data['messages'])) throw new Refusal('The data has no list "messages".');
      // Each list replaces the one before. After ["a", "b"], a page that sends ["b"] no longer
      // hears "a".
      this.heard.set(from, new Set(data['messages'] as string[]));
    },

    [FireEvents.NAV_FWD]: ({ data }) => void this.goForward(data),
    [FireEvents.NAV_BACK]: () => void this.goBack(),
    [FireEvents.NAV_COMPLETE]: ({ data }, from) => {
      // The page stack describes the content view, so a report from another view would put it out
      // of step.
      if (from !== 'content') throw new Refusal('Only the content view reports navigations.');
      const { direction, menu } = (isRecord(data) ? data : {}) as { direction?: Direction; menu?: PageItem };
      if (direction !== 'forward' && direction !== 'back')
        throw new Refusal('The direction is neither forward nor back.');
      this.pages.completed(direction, menu);
    },
    [FireEvents.CLEAR_PAGE_STACK]: () => this.pages.clear(),
    // Only the value true counts as unsaved data. After the timeout there is no waiting function,
    // and the answer is dropped.
    [FireEvents.UNSAVED_DATA_RESPONSE]: ({ data }) =>
      this.pendingUnsavedData?.(isRecord(data) && data['unsavedData'] === true),

    [FireEvents.TOGGLE_NAV]: () => this.phone.screen.toggleDrawer(),
    [FireEvents.HIDE_TOOLBAR]: () => this.phone.screen.showToolbar(false),
    [FireEvents.SHOW_TOOLBAR]: () => this.phone.screen.showToolbar(true),
    [FireEvents.HIDE_BOTTOMNAV]: () => this.phone.screen.showFooter(false),
    [FireEvents.SHOW_BOTTOMNAV]: () => this.phone.screen.showFooter(true),
    [FireEvents.MODAL]: ({ data }) => this.phone.screen.setPageModal(isRecord(data) && data['modal'] === true),
    // Each spinner has a key. Unless show is exactly true, the screen gets null for that key
    // instead of a text. A title "Saving" without a message gives just "Saving", with no space
    // after it.
    [FireEvents.SPINNER]: ({ data }) => {
      const { show, title = '', message = '' } = data as { show?: boolean; title?: string; message?: string };
      this.phone.screen.showSpinner(
        textOf(data, 'key'),
        show === true ? [title, message].filter(Boolean).join(' ') : null,
      );
    },
    [FireEvents.FATAL_ERROR]: ({ details, data }, from) =>
      this.phone.log.refused(from, 'The page reports a fatal error.', details ?? data),

    [FireEvents.PRIMARY_AUTH_DONE]: ({ data }) => {
      // The messaging product signs in by itself with these tokens, and then reports it.
      const { products, tokens } = (isRecord(data) ? data : {}) as { products?: string[]; tokens?: MessagingTokens };
      // Runs in the background, because signInToMessaging reports its result, good or bad, by an
      // event.
      if (Array.isArray(products) && products.includes(Products.VOCORA)) void this.signInToMessaging(tokens);
    },
    [FireEvents.AUTH_FLOW_DONE]: () => this.closeSignIn(),
    // A second name for the same event. If both arrive, the later one does nothing, since
    // closeSignIn returns once the view is closed.
    AuthFlowDone: () => this.closeSignIn(),
    [FireEvents.GO_TO_AUTHFLOW]: () => this.openSignIn(),
    // The shell has signed in to the messaging product itself, and deletes those tokens.
    [FireEvents.SIGNOUT]: () => this.phone.stores.delete('user', DataKeys.VOCORA.tokens),
  };

  private async answer(request: EventBusMessage, from: WebViewName, answer: Answer): Promise<void> {
    let data: object | string;
    try {
      // The call is inside the try block, so errors thrown at once and rejected promises both
      // become a response, and the page isn't left waiting.
      data = await answer(request.data, from);
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      this.phone.log.refused(from, message, withoutSecrets(request));
      data = { success: false, message };
    }
    this.respond(request, from, data);
  }

  private respond(request: EventBusMessage, to: WebViewName, data: object | string): void {
    // The fields after the composed ones replace its new requestID with that of the request, by
    // which the page can match the two. A request with requestID 7 from the content view gets a
    // response with requestID 7 and recipientID 3.
    const message: EventBusMessage = {
      ...this.compose(`${request.action}Response`, data),
      requestID: request.requestID,
      recipientID: WEB_VIEWS[to].id,
      respondingTo: request.sender,
    };
    this.phone.log.message('shell', message);
    this.phone.tell(to, { kind: 'message', message });
  }

  private sendTo(view: WebViewName, action: string, data?: object): void {
    const message = { ...this.compose(action, data), recipientID: WEB_VIEWS[view].id };
    this.phone.log.message('shell', message);
    this.phone.tell(view, { kind: 'message', message });
  }

  private compose(action: string, data?: object | string): EventBusMessage {
    // Counts before use, so the first message has number 1. Without data, the message has no
    // "data" field at all.
    return { sender: SHELL_NAME, senderID: SHELL_ID, requestID: ++this.messagesSent, action, ...(data && { data }) };
  }

  // Stored values

  private read(scope: Scope, data: unknown): object {
    const key = textOf(data, 'key');
    return { success: true, key, value: this.phone.stores.get(scope, key) };
  }

  private write(scope: Scope, data: unknown): object {
    const key = textOf(data, 'key');
    this.phone.stores.set(scope, key, textOf(data, 'value'));
    // Must follow the write, because a notice reads the value from the stores. If the storage is
    // full, set throws, and no notice goes out.
    this.notify(scope, key);
    return { success: true, key };
  }

  private remove(scope: Scope, data: unknown): object {
    const key = textOf(data, 'key');
    this.phone.stores.delete(scope, key);
    // Subscribers now get a notice whose value is undefined, even if the key had no value before.
    this.notify(scope, key);
    return { success: true, key };
  }

  private subscribe(scope: Scope, request: EventBusMessage, view: WebViewName): void {
    const key = textOf(request.data, 'key');
    const subscription = { view, scope, key, request };
    this.subscriptions.push(subscription);
    // The first notice goes out at once, so the page learns the current value without a separate
    // read.
    this.sendNotice(subscription);
  }

  private unsubscribe(scope: Scope, request: EventBusMessage, view: WebViewName): void {
    const key = textOf(request.data, 'key');
    // A subscription goes only if scope, key, view and sender all agree. The requestID isn't
    // compared, so one cancellation ends repeated subscriptions to the same key.
    this.subscriptions = this.subscriptions.filter(
      subscription =>
        subscription.scope !== scope ||
        subscription.key !== key ||
        subscription.view !== view ||
        subscription.request.sender !== request.sender,
    );
  }

  private notify(scope: Scope, key: string): void {
    for (const subscription of this.subscriptions) {
      if (subscription.scope === scope && subscription.key === key) this.sendNotice(subscription);
    }
  }

  private sendNotice({ view, scope, key, request }: Subscription): void {
    this.respond(request, view, { success: true, key, value: this.phone.stores.get(scope, key) });
  }

  // Sign-in

  private openSignIn(): void {
    // A second start would reload the page halfway through and forget which keys this sign-in has
    // written.
    if (this.phone.screen.isSigningIn) return;
    // Must come before the page loads: user data written from now on moves to whoever signs in, if
    // that isn't the previous user.
    this.phone.stores.signInStarts();
    this.phone.screen.showSignIn(true);
    this.phone.screen.load('authflow', this.localPage('authflow'));
  }

  /** The user has signed in on the workforce product's own page in the sign-in view, so the app can continue. */
  takeWorkforceSignOn({ name, vanityUrl, signOn }: WorkforceSignOnMessage): void {
    if (!this.phone.screen.isSigningIn) return;
    const { stores, screen } = this.phone;
    const attributes = encodeJson({ parentProduct: Products.VELQUIST, velquist: { vanityUrl } });
    stores.setTenant({ name, products: [Products.VELQUIST], attributes });
    stores.set('user', WORKFORCE_SIGN_ON_KEY, encodeJson(signOn));
    // Loads the page last, when the tenant and the sign-on data are already stored for it to read.
    screen.load('authflow', `${this.localPage('authflow')}#/post-logon`);
  }

  private async signInToMessaging(tokens: MessagingTokens = {}): Promise<void> {
    const product = Products.VOCORA;
    try {
      // Prefers the token of "tov" if both products have handed one over.
      const handed = JSON.parse(atob((tokens.tov ?? tokens.velquist)?.accessToken ?? '')) as HandedTokens;
      const accessToken = typeof handed.accessToken === 'string' ? handed.accessToken : handed.accessToken?.value;
      const request = {
        url: `${productAddress(this.phone.stores.tenant, product)}/core-svc/auth/token`,
        method: 'POST',
        configData: {
          headers: [{ name: 'Content-Type', value: 'application/json' }],
          body: JSON.stringify({ accessToken }),
        },
      };
      const { responseCode, body } = await performRequest(request, this.phone.settings.online);
      if (responseCode !== 200) throw new Error(`The messaging product answers ${responseCode}.`);
      // Stored before the event is announced, so a page that reacts to the event finds the tokens.
      // It goes through write so that subscribers to the key are told, too. A body that isn't JSON
      // ends in the failure event.
      this.write('user', { key: DataKeys.VOCORA.tokens, value: encodeJson(JSON.parse(body)) });
      this.announce(FireEvents.SECONDARY_AUTH_DONE, { product, success: true });
    } catch (error) {
      this.announce(FireEvents.SECONDARY_AUTH_DONE, { product, success: false, error: String(error) });
    }
  }

  /** Starts the other web views, which need the user, their tokens and their products. */
  private closeSignIn(): void {
    // Keeps a repeated event from restarting the page stack and taking the user away from the
    // current page.
    if (!this.phone.screen.isSigningIn) return;
    this.phone.screen.showSignIn(false);
    // After the first sign-in, these pages stay.
    for (const view of ['navbar', 'footer'] as const) {
      if (!this.phone.screen.has(view)) this.phone.screen.load(view, this.localPage(view));
    }
    this.pages.start(this.homePage());
  }

  private homePage(): PageItem {
    const { tenant } = this.phone.stores;
    // A tenant with the product TOV starts on the local page, even if it has VELQUIST as well.
    // Without TOV, the workforce address decides, and a tenant that has none also gets the local
    // page.
    const address = tenant?.products.includes(Products.TOV) ? null : productAddress(tenant, Products.VELQUIST);
    return address
      ? { id: 'vlq.home', type: 'WEB_CORDOVA', label: 'Home', url: address + WORKFORCE_HOME }
      : {
          id: 'tov.home',
          type: 'WEB_CORDOVA',
          label: 'Home',
          url: this.localPage('content'),
          showToolbar: false,
          spa: 'tov',
        };
  }

  private localPage(view: WebViewName): string {
    // Takes protocol and port from the phone's own page, so the views load from the port on which
    // the phone itself is served.
    return webViewOrigin(view, location) + WEB_VIEWS[view].start;
  }

  // Navigation

  private async goForward(data: unknown): Promise<void> {
    const item = (isRecord(data) ? data : {}) as PageItem;
    if (!item.url) return this.phone.log.refused('shell', 'A menu item without an address cannot be opened.', item);
    // This case and the native one come before the question about unsaved data, because the
    // current page stays open in both.
    if (item.openInSystemBrowser) return void this.phone.screen.browse(item.url, 'Browser');
    if (item.type === 'NATIVE') {
      const message = `The phone would now show its own screen "${item.label ?? item.url}".`;
      return void this.phone.screen.ask({ message, buttons: { close: 'Close' } });
    }
    // If the user stays, the drawer is left as it was and the page stack doesn't change.
    if (!(await this.mayLeavePage())) return;
    this.phone.screen.closeDrawer();
    this.pages.forward(item);
  }

  private async goBack(): Promise<void> {
    // An open drawer uses up the back action, so the page beneath it stays.
    if (this.phone.screen.closeDrawer()) return;
    if (await this.mayLeavePage()) this.pages.back();
  }

  private async mayLeavePage(): Promise<boolean> {
    if (!this.pages.top?.supportsUnsavedData) return true;
    const isUnsaved = await new Promise<boolean>(resolve => {
      // A page that doesn't answer within 1000 ms counts as having nothing unsaved, so it can't
      // block navigation.
      const timer = setTimeout(() => resolve(false), UNSAVED_DATA_TIMEOUT);
      // Must be set before the question is sent, since the answer arrives through this field.
      this.pendingUnsavedData = answer => {
        clearTimeout(timer);
        resolve(answer);
      };
      this.sendTo('content', FireEvents.UNSAVED_DATA);
    });
    this.pendingUnsavedData = null;
    if (!isUnsaved) return true;
    const choice = await this.phone.screen.ask({
      title: 'Unsaved data',
      message: 'Leave this page and lose what you have not saved?',
      buttons: { leave: 'Leave', stay: 'Stay' },
    });
    // Any result other than "leave" keeps the page.
    return choice === 'leave';
  }

  private loadContent(item: PageItem): void {
    const address = contentAddress(item.url ?? '', location);
    // An address that can't be resolved is logged, and the view keeps the page that it shows.
    if (!address) return this.phone.log.refused('shell', `"${item.url}" is no address of a page.`, item);
    // Pages of type "WEB" load without the plugins; all other types, and items without a type, get
    // them.
    this.phone.screen.load('content', address, { withPlugins: item.type !== 'WEB' });
  }

  /**
   * Push permission follows the phone's settings, while location and scan are fixed. The locale is
   * the browser's language with an underscore, such as "en_US" for "en-US".
   */
  private deviceInfo(): DeviceInfo {
    const { platform, notifications } = this.phone.settings;
    const device = DEVICE[platform];
    return {
      app: {
        appInstanceId: this.phone.uuid,
        isEMMManaged: false,
        appReviewRequested: false,
        versions: { App: APP_VERSION },
        name: 'Lumeno',
      },
      device: {
        description: {
          device: platform,
          manufacturer: device.manufacturer,
          model: device.model,
          locale: navigator.language.replace('-', '_'),
          os: { platform, osCodeName: device.platform, osApiLevel: 33, osVersion: device.version },
        },
        permissions: { push: notifications === 'allowed', location: true, scan: true },
      },
    };
  }
}

/**
 * May stand below the class because it is read when a method runs, not when the class is defined.
 */
const APP_VERSION = '1.0.0';

/** A product's URL in a tenant record. */
function productAddress(tenant: StoredTenant | null, product: 'velquist' | 'vocora'): string | null {
  try {
    // Reverses the encoding from takeWorkforceSignOn: the attributes are Base64 of JSON, with an
    // entry for each product. Attributes that can't be decoded give null, as does a product
    // without an address.
    const attributes = JSON.parse(atob(tenant?.attributes ?? '')) as Record<string, { vanityUrl?: string } | undefined>;
    return attributes[product]?.vanityUrl?.replace(/\/$/, '') ?? null;
  } catch {
    return null;
  }
}
