import type { ProductId } from './lumeno-tenant';

/** How an operation of the library ended. */
export interface OperationResult {
  status: boolean;
  msg?: string;
}

/** One message on the shell's event bus, as it travels in both directions. */
export interface EventBusMessage<Data = unknown> {
  /** Name of the page or handler that sent it. */
  sender: string;
  /** Id of the web view that sent it. */
  senderID: unknown;
  /** The sending page's message counter. Some senders give it as text. */
  requestID: number | string;
  action: string;
  data?: Data;
  /** What went wrong; only in "fatalError" messages, in place of `data`. */
  details?: unknown;
  /** The one web view that is meant; without it the message is for all. */
  recipientID?: unknown;
  /** In an answer: the `sender` of the request. */
  respondingTo?: string;
}

/** What a request resolves with: the whole answer beside the operation's result. */
export type EventBusAnswer<Data = unknown> = OperationResult & EventBusMessage<Data> & { data: Data };

/** `data` of an answer that reports how the request went. */
export interface AnswerData {
  success: boolean;
  message?: string;
}

/** `data` of an answer to a read: `value` is absent when nothing is stored. */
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

/** The company as it travels to and from the shell; `attributes` is the Base64 of their JSON text. */
export interface StoredTenant {
  name: string;
  products: ProductId[];
  attributes: string;
}

/** The signed-in user as the shell keeps it; at least one of the three ids is set. */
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

/** What the shell and its plug-ins place on a page's window. None of it exists before the bridge is ready. */
export interface NativeObjects {
  /** Its presence tells that the bridge is ready. */
  ZUVIdProvider?: { getID(): unknown };
  /** Its presence alone tells Android from iOS. */
  ZuvPlatform?: unknown;
  ZUVEvent?: { fireEvent(text: string): void };
  ZUVMobileLog?: { log(text: string): void };
  /** The iOS web view's way in. */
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
