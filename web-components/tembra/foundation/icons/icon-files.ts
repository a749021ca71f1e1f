import { toSafeSvg } from './safe-svg';

const INLINE = 'data:image/svg+xml,';

const requests = new Map<string, Promise<void>>();
const contents = new Map<string, string>();

/** The markup of a file that has been loaded; an empty text when it was refused. */
export function getLoadedSvg(address: string): string | undefined {
  if (!contents.has(address) && address.startsWith(INLINE)) readInline(address);
  return contents.get(address);
}

/** An address that holds the drawing itself needs no request, so the icon shows with its first rendering. */
function readInline(address: string): void {
  try {
    contents.set(address, toSafeSvg(decodeURIComponent(address.slice(INLINE.length))));
  } catch {
    // Not strictly encoded: the browser is more lenient when it fetches the address.
  }
}

/** Loads a file once for the whole page; a file that failed is not asked for again. Read the result with `getLoadedSvg`. */
export function loadSvg(address: string): Promise<void> {
  let request = requests.get(address);
  if (!request) {
    request = fetchSvg(address);
    requests.set(address, request);
  }
  return request;
}

async function fetchSvg(address: string): Promise<void> {
  const response = await fetch(address, { cache: 'force-cache' });
  contents.set(address, response.status <= 299 ? toSafeSvg(await response.text()) : '');
}

declare global {
  interface Window {
    /** Addresses of icons by name, for scripts that bring icons of their own. */
    zuvIconMap?: Map<string, string>;
  }
}

/** The icons that scripts of the page have registered. */
export function getIconMap(): Map<string, string> {
  return (window.zuvIconMap ??= new Map());
}

/** The value as the name of an icon, when it is one. */
export function toIconName(value: unknown): string | undefined {
  return typeof value === 'string' && /^[a-z\d-]+$/i.test(value) ? value.toLowerCase() : undefined;
}

/** The value as the address of a file, when it is one. */
export function toAddress(value: unknown): string | undefined {
  const address = typeof value === 'string' ? value.trim() : '';
  return /[/.]/.test(address) ? address : undefined;
}
