interface BrowserFacts {
  /** Product name of the device, such as "iPhone". Null if the browser doesn't tell. */
  model: string | null;
  manufacturer: string | null;
  /** Name of the browser. */
  platform: string;
  /** Version of the browser. */
  version: string | null;
  /** The whole user-agent text. */
  ua: string;
}

/** The order matters: most user agents also name the browsers that they are based on. */
const BROWSERS: [name: string, version: RegExp][] = [
  ['Microsoft Edge', /\bEdg(?:A|iOS)?\/([\d.]+)/],
  ['Firefox', /\b(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Samsung Internet', /\bSamsungBrowser\/([\d.]+)/],
  ['Opera', /\bOPR\/([\d.]+)/],
  ['Chrome', /\b(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /\bVersion\/([\d.]+).*\bSafari\b/],
];

/** Reads browser and device from a user-agent string. */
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
