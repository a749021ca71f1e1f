import type { ProductId } from './lumeno-tenant';

/** How an operation of the library ended. */
export interface OperationResult {
  status: boolean;
  msg?: string;
}

/** A message on the shell's event bus, in either direction. */
export interface EventBusMessage<Data = unknown> {
  /** Name of the page or handler that sent it. */
  sender: string;
  /** Id of the web view that sent it. */
  senderID: unknown;
  /** The sending page's message counter. Some senders give it as text. */
  requestID: number | string;
  action: string;
  data?: Data;
  /** What went wrong. Only in "fatalError" messages, which have it instead of `data`. */
  details?: unknown;
  /** The web view that the message is for; all of them, if missing. */
  recipientID?: unknown;
  /** In an answer: the `sender` of the request. */
  respondingTo?: string;
}

/** What a request resolves with: the answer, together with the operation's result. */
export type EventBusAnswer<Data = unknown> = OperationResult & EventBusMessage<Data> & { data: Data };

/** `data` of an answer that reports how the request went. */
export interface AnswerData {
  success: boolean;
  message?: string;
}

/** `data` of the answer to a read. Without `value` if nothing is stored. */
export interface ValueAnswerData<Value = string> extends AnswerData {
  value?: Value;
}

export interface DataKeyPayload {
  key: string;
}

/** A value to store; by convention the Base64 of its JSON text. */
export interface StoredValuePayload extends DataKeyPayload {
  value: string;
}

/** A request that the shell performs for the page. */
export interface ShellHttpRequest {
  url: string;
  method: string;
  configData?: { headers?: { name: string; value: string }[]; body?: string };
}

export interface ShellHttpResponse {
  responseCode: number;
  body: string;
}

/** The company in messages from and to the shell. `attributes` is Base64 of JSON. */
export interface StoredTenant {
  name: string;
  products: ProductId[];
  attributes: string;
}

/** The signed-in user in the shell. At least one of the three ids is set. */
export interface LumenoUser {
  tovID?: string;
  velquistID?: string;
  vocoraID?: string;
  tenantName: string;
  loginTimeMS: number;
}

export interface DeviceInfo {
  app: { appInstanceId: string; [field: string]: unknown };
  [field: string]: unknown;
}

interface ScriptMessageHandler {
  postMessage(text: string): void;
}

/** What the shell and its plug-ins put on a page's window once the bridge is ready. */
export interface NativeObjects {
  /** Exists once the bridge is ready. */
  ZUVIdProvider?: { getID(): unknown };
  /** Exists only on Android. */
  ZuvPlatform?: unknown;
  ZUVEvent?: { fireEvent(text: string): void };
  ZUVMobileLog?: { log(text: string): void };
  /** How iOS web views reach the shell. */
  webkit?: { messageHandlers?: { ZUVEvent?: ScriptMessageHandler; ZUVMobileLog?: ScriptMessageHandler } };
}

declare global {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- adds the members to the page's window
  interface Window extends NativeObjects {}
  interface DocumentEventMap {
    ZUVEvent: CustomEvent<EventBusMessage>;
  }
  interface WindowEventMap {
    ZUVEvent: CustomEvent<EventBusMessage>;
  }
}
