import { FireEvents } from '@shell/common/constants';
import { FakePhone } from '@shell/common/testing/fake-phone';
import type { EventBusMessage, StoredTenant } from '@shell/common/types';
import { b64EncodeAnyJSON } from '@shell/common/utilities';

/** A phone with a shell that answers: it stores values and the company, and checks web addresses. */
export class FakeShell extends FakePhone {
  readonly values = new Map<string, string>();
  tenant: StoredTenant = { name: '', products: [], attributes: '' };
  refusesEverything = false;
  /** The status code of the web addresses that the shell checks. */
  responseCode = 200;

  constructor() {
    super();
    const { ZUVEvent } = this.page;
    const note = ZUVEvent!.fireEvent;
    ZUVEvent!.fireEvent = text => {
      note(text);
      const request = JSON.parse(text) as EventBusMessage<{ key: string; value?: string }>;
      setTimeout(() => this.answer(this.answerTo(request), request));
    };
  }

  requests(action: string) {
    return this.sent.filter(message => message.action === action).map(({ data }) => data);
  }

  private answerTo({ action, data }: EventBusMessage<{ key: string; value?: string }>): unknown {
    if (this.refusesEverything) return { success: false, message: 'refused' };
    switch (action) {
      case FireEvents.GET_CURRENT_TENANT:
        return { success: true, value: this.tenant };
      case FireEvents.HTTP_REQUEST:
        return b64EncodeAnyJSON({ responseCode: this.responseCode, body: '' });
      case FireEvents.GET_GLOBAL_DATA:
      case FireEvents.GET_USER_DATA:
        return { success: true, value: this.values.get(data!.key) };
      case FireEvents.SET_GLOBAL_DATA:
      case FireEvents.SET_USER_DATA:
        this.values.set(data!.key, data!.value!);
        return { success: true };
      case FireEvents.DELETE_GLOBAL_DATA:
      case FireEvents.DELETE_USER_DATA:
        this.values.delete(data!.key);
        return { success: true };
      default:
        return { success: true };
    }
  }
}
