import { HELP_SITE } from '@shell/chrome/addresses';
import type { PageItem } from './page-stack';
import { webViewOfHost, type WebViewName } from './web-views';
import { MARKER } from './wire';

interface Question {
  title?: string;
  message: string;
  /**
   * The label of a text field, if the dialog has one: the first button then returns its text, the others return null.
   */
  input?: string;
  /** Button texts by result. The first button is the default; Escape has the same effect as the last one. */
  buttons: Record<string, string>;
}

const byId = <T extends HTMLElement = HTMLElement>(id: string) => document.getElementById(id) as T;

const heldFrame = (view: WebViewName | 'browser') =>
  document.querySelector<HTMLIFrameElement>(`iframe[name="${view}"]`);

const OFFLINE_PAGE = 'data:text/html,<title>No connection</title><p>There is no connection to this page.';

/** Layers from bottom to top. Only the top visible layer can be used. */
const LAYERS = ['app', 'drawer', 'sign-in', 'browser', 'spinner', 'dialog-layer', 'asleep'] as const;
type Layer = (typeof LAYERS)[number];

/** The phone's screen. */
export class Screen {
  /** Called when the user wants to leave the page. */
  onBack: () => void = () => undefined;

  private readonly shown = new Set<Layer>(['app']);
  private readonly spinners = new Map<string, string>();
  private readonly questions: { question: Question; answer: (value: string | null) => void }[] = [];
  private browserClosed: ((address: string | null) => void) | null = null;
  private toolbarGoesBack = false;
  private isOnline = true;

  constructor() {
    byId('toolbar-button').addEventListener('click', () =>
      this.toolbarGoesBack ? this.onBack() : this.toggleDrawer(),
    );
    byId('close-drawer').addEventListener('click', () => this.closeDrawer());
    byId('close-browser').addEventListener('click', () => this.closeBrowser());
    byId('dialog-form').addEventListener('submit', event => event.preventDefault());
    byId('dialog').addEventListener('keydown', event => {
      if (event.key === 'Escape') this.answer(Object.keys(this.questions[0]!.question.buttons).at(-1)!);
    });
    this.refresh();
  }

  frame(view: WebViewName | 'browser'): HTMLIFrameElement {
    return heldFrame(view) ?? this.addFrame(view);
  }

  /** Whether a page has been loaded into the web view. */
  has(view: WebViewName): boolean {
    return heldFrame(view) !== null;
  }

  /** Adds an iframe when it is first needed, because even an empty one takes time to load. */
  private addFrame(view: WebViewName | 'browser', address?: string): HTMLIFrameElement {
    const template = document.querySelector<HTMLTemplateElement>(`template[data-view="${view}"]`)!;
    const frame = template.content.querySelector('iframe')!;
    if (address) frame.src = address;
    template.replaceWith(frame);
    return frame;
  }

  /** Loads a page into an iframe without adding an entry to the browser's history. */
  load(view: WebViewName | 'browser', address: string, { withPlugins = true } = {}): void {
    if (view === 'content') setMarker(MARKER.withoutPlugins, !withPlugins);
    const isReachable = this.isOnline || address === 'about:blank' || webViewOfHost(new URL(address).host) !== null;
    const page = isReachable ? address : OFFLINE_PAGE;
    const frame = heldFrame(view);
    if (!frame) return void this.addFrame(view, page);
    if (view === 'authflow') {
      // After a sign-out, the last page shows "Sign in", too, and a tap on it would be lost.
      frame.classList.add('is-loading');
      frame.addEventListener('load', () => frame.classList.remove('is-loading'), { once: true });
    }
    frame.contentWindow!.location.replace(page);
  }

  // Pages

  showPage(item: PageItem, depth: number): void {
    this.toolbarGoesBack = depth > 1;
    byId('toolbar-button').textContent = this.toolbarGoesBack ? 'Back' : 'Menu';
    byId('page-title').textContent = item.label ?? '';
    this.showToolbar(item.showToolbar !== false);
    this.showFooter(item.showFooter !== false);
    this.setPageModal(false);
  }

  showToolbar(isShown: boolean): void {
    byId('toolbar').hidden = !isShown;
  }

  showFooter(isShown: boolean): void {
    this.frame('footer').hidden = !isShown;
  }

  /** While the page shows its own dialog, the shell's header and footer are disabled. */
  setPageModal(isModal: boolean): void {
    byId('toolbar').inert = isModal;
    this.frame('footer').inert = isModal;
  }

  toggleDrawer(): void {
    if (this.closeDrawer()) return;
    this.show('drawer', true);
    this.frame('navbar').focus();
  }

  /** Returns whether it was open. */
  closeDrawer(): boolean {
    const isOpen = this.shown.has('drawer');
    if (isOpen) this.show('drawer', false);
    return isOpen;
  }

  get isSigningIn(): boolean {
    return this.shown.has('sign-in');
  }

  showSignIn(isShown: boolean): void {
    this.closeDrawer();
    this.show('sign-in', isShown);
  }

  showSpinner(key: string, text: string | null): void {
    if (text === null) this.spinners.delete(key);
    else this.spinners.set(key, text || 'Please wait…');
    byId('spinner-text').textContent = [...this.spinners.values()].at(-1) ?? '';
    this.show('spinner', this.spinners.size > 0);
  }

  setAsleep(isAsleep: boolean): void {
    this.show('asleep', isAsleep);
  }

  /** The phone's back key closes what is open above the page first, and then leaves the page. */
  pressBack(): void {
    if (this.shown.has('asleep') || this.shown.has('spinner')) return;
    if (this.questions[0]) this.answer(Object.keys(this.questions[0].question.buttons).at(-1)!);
    else if (this.browserClosed) this.closeBrowser();
    else if (!this.isSigningIn) this.onBack();
  }

  // Browser

  /**
   * Opens a web page in a browser on top of the app. Resolves when the browser closes, with the URL that returned to
   * the app, or null.
   */
  async browse(address: string, label: string, onLoad?: () => void): Promise<string | null> {
    this.closeBrowser();
    if (!/^(https?|blob):/i.test(address)) {
      const [app] = address.split(':', 1);
      await this.ask({
        message: `The phone would now open the app for "${app}:" addresses.`,
        buttons: { close: 'Close' },
      });
      return null;
    }
    byId('browser-label').textContent = label;
    const link = byId<HTMLAnchorElement>('browser-address');
    link.href = address;
    link.textContent = new URL(address).host || 'Open in a window';
    const frame = this.frame('browser');
    frame.onload = () => {
      onLoad?.();
      this.focusBrowser();
    };
    // The help site runs on the same server.
    this.load('browser', address.replace(HELP_SITE, location.origin));
    this.show('browser', true);
    frame.focus();
    return new Promise(resolve => (this.browserClosed = resolve));
  }

  /** `autofocus` doesn't work in an iframe while another element of the phone's page has the focus. */
  private focusBrowser(): void {
    const page = this.frame('browser').contentDocument;
    if (byId('browser').inert || !page || page.activeElement !== page.body) return;
    page.querySelector<HTMLElement>('[autofocus]')?.focus();
  }

  closeBrowser(returned: string | null = null): void {
    if (!this.browserClosed) return;
    this.frame('browser').onload = null;
    this.load('browser', 'about:blank');
    this.show('browser', false);
    const closed = this.browserClosed;
    this.browserClosed = null;
    closed(returned);
  }

  // Questions

  /** Resolves to the key of the tapped button. If the dialog has a text field, resolves to its text, or null. */
  ask(question: Question): Promise<string | null> {
    return new Promise(answer => {
      this.questions.push({ question, answer });
      if (this.questions.length === 1) this.showQuestion();
    });
  }

  private showQuestion(): void {
    const question = this.questions[0]?.question;
    this.show('dialog-layer', !!question);
    if (!question) return;
    byId('dialog-title').textContent = question.title ?? '';
    byId('dialog-title').hidden = !question.title;
    byId('dialog').setAttribute('aria-labelledby', question.title ? 'dialog-title' : 'dialog-message');
    byId('dialog-message').textContent = question.message;
    const input = byId<HTMLInputElement>('dialog-input');
    input.hidden = !question.input;
    input.value = '';
    input.setAttribute('aria-label', question.input ?? '');
    const buttons = Object.entries(question.buttons).map(([key, text], index) => {
      const button = document.createElement('button');
      button.type = index === 0 ? 'submit' : 'button';
      button.textContent = text;
      button.addEventListener('click', () => this.answer(key));
      return button;
    });
    byId('dialog-buttons').replaceChildren(...buttons);
    (question.input ? input : buttons[0])?.focus();
  }

  private answer(key: string): void {
    const { question, answer } = this.questions.shift()!;
    const isFirst = key === Object.keys(question.buttons)[0];
    const text = byId<HTMLInputElement>('dialog-input').value;
    this.showQuestion();
    answer(question.input ? (isFirst ? text : null) : key);
  }

  // Status bar

  showStatusBar(isShown: boolean): void {
    byId('status-bar').classList.toggle('is-hidden', !isShown);
  }

  styleStatusBar(property: 'background' | 'color', colour: string): void {
    byId('status-bar').style.setProperty(property, colour);
  }

  showNetwork(isOnline: boolean): void {
    this.isOnline = isOnline;
    byId('network').textContent = isOnline ? 'Wi-Fi' : 'Offline';
  }

  private show(layer: Layer, isShown: boolean): void {
    if (isShown) this.shown.add(layer);
    else this.shown.delete(layer);
    this.refresh();
  }

  private refresh(): void {
    const top = LAYERS.filter(layer => this.shown.has(layer)).at(-1);
    for (const layer of LAYERS) {
      const element = byId(layer);
      element.classList.toggle('is-away', !this.shown.has(layer));
      element.inert = layer !== top;
    }
  }
}

/** Adds or removes one of the marker iframes from which web views learn about the phone. */
export function setMarker(name: string, isPresent: boolean): void {
  document.querySelector(`iframe[name="${name}"]`)?.remove();
  if (!isPresent) return;
  const marker = document.createElement('iframe');
  marker.name = name;
  marker.hidden = true;
  document.body.append(marker);
}
