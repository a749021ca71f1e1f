export interface FeedbackMailData {
  model: string;
  /** Of the network connection. */
  type: string;
  /** Of the app. */
  version: string;
  osVersion: string;
  time: string;
  name: string;
}

const BREAK = '%0D%0A';

/** What would end the text early or add a header to the mail. */
const keepInBody = (value: string) => value.replace(/[%&#\r\n]/g, encodeURIComponent);

/** Address of a mail that begins with what support asks for anyway. */
export function feedbackMailUrl(address: string, data: FeedbackMailData): string {
  const values = [
    `Device Model: ${keepInBody(data.model)}`,
    `Network Type: ${keepInBody(data.type)}`,
    `App Version: ${keepInBody(data.version)}`,
    `OS Version: ${keepInBody(data.osVersion)}`,
    `Current Time: ${keepInBody(data.time)}`,
    `User Name: ${keepInBody(data.name)}`,
  ].map(value => `\n        ${value}`);
  return `mailto:${address}?body=${BREAK}${BREAK}Description:${BREAK}${BREAK}${values.join(BREAK)}`;
}
