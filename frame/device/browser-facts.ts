export interface BrowserFacts {
  /** Product name of the device, such as "iPhone"; null where the browser does not tell. */
  model: string | null;
  manufacturer: string | null;
  /** Name of the browser. */
  platform: string;
  /** Version of the browser. */
  version: string | null;
  /** The whole user-agent text. */
  ua: string;
}

/** In this order: most browsers also name the ones that they descend from. */
const BROWSERS: [name: string, version: RegExp][] = [
  ['Microsoft Edge', /\bEdg(?:A|iOS)?\/([\d.]+)/],
  ['Firefox', /\b(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Samsung Internet', /\bSamsungBrowser\/([\d.]+)/],
  ['Opera', /\bOPR\/([\d.]+)/],
  ['Chrome', /\b(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /\bVersion\/([\d.]+).*\bSafari\b/],
];

/** What a browser's user-agent text tells about the browser and the device. */
export function readBrowserFacts(ua: string): BrowserFacts {
  const [platform, version] = BROWSERS.map(([name, pattern]) => [name, pattern.exec(ua)?.[1]] as const).find(
    ([, found]) => found,
  ) ?? ['unknown', null];
  const apple = /\b(iPhone|iPad|iPod|Macintosh)\b/.exec(ua)?.[1] ?? null;
  const android = /\bAndroid [\d.]+; ([^;)]+?)(?: Build\/[^;)]*)?[;)]/.exec(ua)?.[1] ?? null;
  return {
    model: apple ?? android,
    manufacturer: apple ? 'Apple' : null,
    platform,
    version: version ?? null,
    ua,
  };
}
