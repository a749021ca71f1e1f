interface FeedbackMailData {
  model: string;
  /** The type of the network connection. */
  type: string;
  /** The app's version. */
  version: string;
  osVersion: string;
  time: string;
  name: string;
}

const BREAK = '%0D%0A';

/** Characters that would cut off the text or add a header to the mail. */
const keepInBody = (value: string) => value.replace(/[%&#\r\n]/g, encodeURIComponent);

/** A `mailto:` URL whose text already contains the details that support needs. */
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
