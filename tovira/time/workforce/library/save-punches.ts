import type { OfflinePunch } from '@plugins/velquist/commands';
import { FramePath, type PzrOffsetTransition, type PzrUploadedPunch } from '../workforce-frame-api';
import { postThroughFrame } from './api-calls';
import { libraryLog } from './log';
import { getLanguageValues, showNativeAlert } from './native-alert';
import { getCurrentSession, librarySettings } from './session';
import { forgetPunches, getOfflinePunches, taskQueue } from './stored-punches';

export interface SaveResult {
  code: 'SUCCESS_PUNCHES_SAVED' | 'SUCCESS_PUNCH_SAVED' | 'SUCCESS_NO_SAVE_REQUIRED';
  internalMessage: 'success';
  is207: boolean;
  count: number;
}

/** The JSON in a stored punch's `punchXferJson`. */
export type PunchChoices = Pick<PzrUploadedPunch, 'transferString' | 'cancelDeductions'>;

const log = (message: string) => libraryLog.info('mlkSavePunches', message);
const secondsOf = (utcText: string) => Math.round(Date.parse(`${utcText.replace(/z$/i, '')}Z`) / 1000);
const textOf = (seconds: number) => new Date(Math.round(seconds * 1000)).toISOString().toLowerCase().replace('z', '');

/** The local time at the place of work when the punch was made. Daylight saving time may have changed since. */
export function applyPunchTimeOffset(
  transitions: readonly PzrOffsetTransition[],
  defaultOffset: number,
  punchSeconds: number,
): string {
  const next = transitions.find(({ dateTimeAfter }) => secondsOf(dateTimeAfter) >= punchSeconds);
  const side = next && (secondsOf(next.dateTimeBefore) >= punchSeconds ? next.offsetBefore : next.offsetAfter);
  const offset = side?.totalSeconds ?? defaultOffset;
  log(`Offset Loop: Punch Offset used: ${offset}`);
  return textOf(punchSeconds + offset);
}

export function choicesOf({ punchXferJson }: OfflinePunch): PunchChoices {
  const { transferString, cancelDeductions } = (JSON.parse(punchXferJson || 'null') ?? {}) as PunchChoices;
  return { transferString, cancelDeductions };
}

/** Returns whether the server has refused some of them. It doesn't say which. */
async function uploadPunches(
  stored: OfflinePunch[],
  frameWindow: Window,
  source: string,
  transitions: PzrOffsetTransition[] | null,
  offsetSeconds: number | null,
): Promise<boolean> {
  const session = await getCurrentSession();
  const punches = stored.map((punch): PzrUploadedPunch => {
    const offset = offsetSeconds ?? -new Date(punch.punchTime).getTimezoneOffset() * 60;
    return {
      id: punch.punchTime,
      punchDtm: applyPunchTimeOffset(transitions ?? [], offset, punch.punchTime / 1000),
      isClockTrusted: punch.punchValid,
      ...choicesOf(punch),
      ...(punch.punchLocationData && { location: JSON.parse(punch.punchLocationData) as PzrUploadedPunch['location'] }),
    };
  });
  const { xsrf } = session.mobileExtras ?? {};
  const headers = { 'Content-Type': 'application/json', ...(xsrf && { 'X-XSRF-TOKEN': xsrf }) };
  const { status } = await postThroughFrame(frameWindow, source, session.serverUrl, FramePath.offlinePunches, headers, {
    punches,
  });
  // The refused ones, too: they would be refused at every upload.
  await forgetPunches(
    session,
    punches.map(({ id }) => id),
  );
  return status === 207;
}

/** A second upload waits for the first, and only sends what that didn't. */
const oneUploadAtATime = taskQueue();

export function saveOfflinePunches(
  serverTime: string | number,
  frameWindow: Window,
  source: string,
  language: string,
  transitions: PzrOffsetTransition[] | null = null,
  offsetSeconds: number | null = null,
): Promise<SaveResult> {
  return oneUploadAtATime(async (): Promise<SaveResult> => {
    const texts = getLanguageValues(language);
    const end = (title?: string, message?: string) => {
      librarySettings.ui?.close();
      if (librarySettings.ui && message) showNativeAlert(message, title);
    };
    const { status, value } = await getOfflinePunches({ serverTime });
    if (!status) {
      end(texts.INJECT_ERROR, texts.INJECT_FAILED_PUNCH_RETRIEVE);
      throw new Error('saveOfflinePunches failed to retrieve punches from database');
    }
    const punches = JSON.parse(value!) as OfflinePunch[];
    const count = punches.length;
    if (!count) {
      end();
      return { code: 'SUCCESS_NO_SAVE_REQUIRED', internalMessage: 'success', is207: false, count };
    }
    const is207 = await uploadPunches(punches, frameWindow, source, transitions, offsetSeconds);
    if (is207) end(texts.INJECT_ERROR, texts.INJECT_POST_PARTIAL_SUCCESS);
    else {
      log('successfully posted punches.');
      end(texts.INJECT_SUCCESS, texts.INJECT_POST_SUCCESS);
    }
    return {
      code: count > 1 ? 'SUCCESS_PUNCHES_SAVED' : 'SUCCESS_PUNCH_SAVED',
      internalMessage: 'success',
      is207,
      count,
    };
  });
}
