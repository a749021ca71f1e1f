/*
 * Stands in for the shell on the test's own window. Messages that the page sends collect in
 * `sent`; `run` advances the fake clock in steps and hands each new message to `take`, which first
 * echoes it to the page's listeners and then answers the known actions from the stored state.
 * `hear` skips the clock and calls the listeners directly. Create the instance before the code
 * under test registers its listeners, since the constructor puts the library on the window.
 */
import { LumenoCommon } from '@shell/common';
import { FakePhone } from '@shell/common/testing/fake-phone';
import type { EventBusMessage, ShellHttpRequest, ShellHttpResponse, StoredTenant } from '@shell/common/types';
import { b64DecodeJSON, b64EncodeAnyJSON } from '@shell/common/utilities';

/**
 * The shell for tests of the drawer and the footer, with fake timers. It is on the test's window, answers from
 * `userData`, `tenant` and `answerHttp`, and returns the page's own messages to it as the real shell does.
 */
export class FakeShell extends FakePhone {
  readonly userData = new Map<string, string>();
  readonly requests: ShellHttpRequest[] = [];
  tenant: StoredTenant | undefined;
  user = { tenantName: 'ACME', tovID: '1' };
  /** Return undefined to leave a request unanswered. */
  answerHttp: (url: string) => ShellHttpResponse | undefined = () => ({ responseCode: 503, body: '' });

  private readonly listeners: ((event: CustomEvent<EventBusMessage>) => void)[] = [];
  /**
   * Index in `sent` of the first message that `run` hasn't taken yet, so that none is answered
   * twice.
   */
  private seen = 0;

  constructor(platform: 'android' | 'ios' = 'android') {
    super(platform);
    // `Object.assign` removes nothing: a `ZuvPlatform` left by an earlier Android test would make
    // an iOS page count as Android.
    delete window.ZuvPlatform;
    const listenToZUVEvent = (listener: (event: CustomEvent<EventBusMessage>) => void) =>
      void this.listeners.push(listener);
    // The library's objects are copied, so the replaced `listenToZUVEvent` doesn't stay in them
    // for other tests.
    Object.assign(window, this.page, {
      LumenoCommon: { ...LumenoCommon, UTIL: { ...LumenoCommon.UTIL, listenToZUVEvent } },
      zuvHandlers: [],
      importHandlers: [],
    });
    sessionStorage.clear();
  }

  setTenant(products: StoredTenant['products'], attributes: object = {}): void {
    this.tenant = { name: 'ACME', products, attributes: b64EncodeAnyJSON(attributes) };
  }

  store(key: string, value: unknown): void {
    this.userData.set(key, b64EncodeAnyJSON(value));
  }

  stored<Value>(key: string): Value | undefined {
    const value = this.userData.get(key);
    return value === undefined ? undefined : b64DecodeJSON<Value>(value);
  }

  sentActions(action: string): EventBusMessage[] {
    return this.sent.filter(message => message.action === action);
  }

  /** Delivers a message from another web view. */
  hear(action: string, data?: unknown, more: object = {}): void {
    // `more` comes last, so it can override the defaults; `take` uses this to keep the page's own
    // sender and request number.
    const detail = { sender: 'shell', senderID: 0, requestID: 1, action, data, ...more };
    for (const listener of this.listeners) listener(new CustomEvent('ZUVEvent', { detail }));
  }

  /** Advances the clock and answers the page's requests meanwhile. */
  async run(milliseconds = 3000): Promise<void> {
    // Time passes in whole steps of 200 ms: `run(500)` takes three and advances the clock by 600
    // ms.
    for (let passed = 0; passed < milliseconds; passed += 200) {
      await vi.advanceTimersByTimeAsync(200);
      // The length is read again each time, so messages sent while others are being taken are
      // handled in the same step.
      for (; this.seen < this.sent.length; this.seen++) this.take(this.sent[this.seen]!);
    }
  }

  private take(message: EventBusMessage): void {
    this.hear(message.action, message.data, message);
    const { key = '', value = '' } = (message.data ?? {}) as { key?: string; value?: string };
    // An action without a case gets its echo but no answer.
    switch (message.action) {
      case 'getCurrentTenant':
        return this.answer({ success: true, value: this.tenant }, message);
      case 'getCurrentUser':
        return this.answer({ success: true, value: this.user }, message);
      case 'getUserData':
        return this.answer({ success: true, value: this.userData.get(key) }, message);
      case 'setUserData':
        this.userData.set(key, value);
        return this.answer({ success: true }, message);
      case 'deleteUserData':
        this.userData.delete(key);
        return this.answer({ success: true }, message);
      case 'getDeviceInfo':
        return this.answer({ success: true, app: { appInstanceId: 'device-1' } }, message);
      case 'openInSystemBrowser':
        return this.answer({ success: true }, message);
      case 'httpRequest': {
        const request = message.data as ShellHttpRequest;
        this.requests.push(request);
        const answer = this.answerHttp(request.url);
        // Unlike the other answers, this one is a Base64 text of JSON, not an object.
        if (answer) this.answer(b64EncodeAnyJSON(answer), message);
      }
    }
  }
}
