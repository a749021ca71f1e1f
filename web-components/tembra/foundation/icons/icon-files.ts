import { toSafeSvg } from './safe-svg';

const INLINE = 'data:image/svg+xml,';
const RETRY_DELAYS_MS = [2000, 10_000, 60_000];

const requests = new Map<string, Promise<void>>();
const contents = new Map<string, string>();

/** The markup of a loaded file; an empty string if it was refused. */
export function getLoadedSvg(address: string): string | undefined {
  if (!contents.has(address) && address.startsWith(INLINE)) readInline(address);
  return contents.get(address);
}

/** A data URL needs no request, so the icon shows on its first render. */
function readInline(address: string): void {
  try {
    contents.set(address, toSafeSvg(decodeURIComponent(address.slice(INLINE.length))));
  } catch {
    // Not strictly encoded. `fetch` is more lenient, so let it try.
  }
}

/** Loads each file once per page; one that was refused is not requested again. Read the result with `getLoadedSvg`. */
export function loadSvg(address: string): Promise<void> {
  let request = requests.get(address);
  if (!request) {
    request = fetchSvg(address);
    requests.set(address, request);
  }
  return request;
}

async function fetchSvg(address: string): Promise<void> {
  const response = await fetchPatiently(address);
  contents.set(address, response.status <= 299 ? toSafeSvg(await response.text()) : '');
}

/** If the network fails for a moment, a tab of the app would have no icon until the next start. */
async function fetchPatiently(address: string): Promise<Response> {
  for (const delay of RETRY_DELAYS_MS) {
    try {
      return await fetch(address, { cache: 'force-cache' });
    } catch {
      await new Promise(resolve => setTimeout(resolve, delay));
    }
  }
  return fetch(address, { cache: 'force-cache' });
}

declare global {
  interface Window {
    /** Addresses of icons by name, for scripts that bring icons of their own. */
    zuvIconMap?: Map<string, string>;
  }
}

/** The icons that the page's scripts have registered. */
export function getIconMap(): Map<string, string> {
  return (window.zuvIconMap ??= new Map());
}

/** Returns the value in lower case if it can be the name of an icon. */
export function toIconName(value: unknown): string | undefined {
  return typeof value === 'string' && /^[a-z\d-]+$/i.test(value) ? value.toLowerCase() : undefined;
}

/** Returns the value if it looks like the address of a file. */
export function toAddress(value: unknown): string | undefined {
  const address = typeof value === 'string' ? value.trim() : '';
  return /[/.]/.test(address) ? address : undefined;
}
