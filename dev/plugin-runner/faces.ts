import type { AppReviewPlugin, PhoneWindow } from '@plugins/phone-plugins';
import type { ProductAnswer } from '@plugins/velquist/commands';
import { PLUGIN_CALL_FAILED, databaseOf, utilitiesOf } from '@plugins/velquist/database';

export const page: Window & PhoneWindow = window;

export const mlkDatabase = databaseOf(page);
export const mlkUtilities = utilitiesOf(page);

async function askMap(call: () => Promise<unknown>): Promise<ProductAnswer> {
  try {
    return (await call()) as ProductAnswer;
  } catch {
    return { status: false, msg: PLUGIN_CALL_FAILED };
  }
}

/** Never rejects, even if the plug-in is missing. */
export const zuvMapping = {
  launchMap: (mapId: string, useRadius: boolean) => askMap(() => page.pzrPunchMap!.launchMap(mapId, useRadius)),
  saveDataChunk: (mapId: string, sequenceId: string, dataType: string, piece: string) =>
    askMap(() => page.pzrPunchMap!.saveDataChunk(mapId, sequenceId, dataType, piece)),
};

const appReview = () => page.morlekAppReview ?? ({} as AppReviewPlugin);

export const mlkAppReview = {
  saveEvent: (event: unknown) => new Promise((resolve, reject) => appReview().saveEvent(event, resolve, reject)),
  saveConfig: (config: unknown) => new Promise((resolve, reject) => appReview().saveConfig(config, resolve, reject)),
  readConfig: () => new Promise((resolve, reject) => appReview().readConfig(resolve, reject)),
};

/** Uses the phone's dialog, or the browser's own. */
export function show(message: string, title: string): void {
  const { notification } = page.navigator;
  if (notification) notification.alert(message, () => undefined, title);
  else page.alert(`${title}\n\n${message}`);
}

/** Shows the error message of a failure. Returns whether the call was successful. */
export function succeeded({ status, msg }: ProductAnswer): boolean {
  if (!status) show(msg ?? '', 'Error');
  return status;
}

export function showMessage(answer: ProductAnswer, title = 'Response From Database'): void {
  if (succeeded(answer)) show(answer.msg ?? '', title);
}

export function showValue(answer: ProductAnswer, title = 'Response From Database'): void {
  if (succeeded(answer)) show(answer.value || '(empty)', title);
}

/** Returns the parsed value, or null after a failure, which is shown to the user. */
export const valueOf = <Value>(answer: ProductAnswer): Value | null =>
  succeeded(answer) ? (JSON.parse(answer.value ?? 'null') as Value) : null;
