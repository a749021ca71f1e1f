import { tembraConfig } from '../../utils/config';
import { type ColorName, colorReference, colorTokens } from './colors';

interface Channels {
  /** 0 to 255. */
  red: number;
  green: number;
  blue: number;
}

/** The nearest painted background of an element. */
interface BackgroundColor extends Channels {
  /** The colour text as computed. */
  color: string;
  /** 0 to 1. */
  alpha: number;
  /** The element whose background it is. */
  element?: Element;
}

/** An opaque colour for contrast decisions. */
export class Color implements Channels {
  constructor(
    readonly red: number,
    readonly green: number,
    readonly blue: number,
  ) {}

  toHex(): string {
    return `#${[this.red, this.green, this.blue].map(channel => channel.toString(16).padStart(2, '0')).join('')}`;
  }

  toString(): string {
    return `rgb(${this.red}, ${this.green}, ${this.blue})`;
  }
}

const namesOutsideTable: Record<string, string> = {
  disabled: 'rgba(0,0,0, 0.2)',
  'disabled-on-dark': 'rgba(255,255,255, 0.3)',
  white: '#FFFFFF',
};

const searchedNames: Record<string, ColorName> = {
  action: 'action_enabled',
  charcoal: 'cvd_charcoal',
  orange: 'cvd_orange',
  lightBlue: 'cvd_lightBlue',
  green: 'cvd_green',
  yellow: 'cvd_yellow',
  blue: 'cvd_blue',
  vermillion: 'cvd_vermillion',
  pink: 'cvd_pink',
};

/** What was found so far: the icons of a long list all ask for the same few. */
const colorsByName = new Map<string, string>();

/** The colour to use for a name, as CSS colour text. CSS colours and unknown names come back as they are. */
export function colorNameToToken(name: string): string;
export function colorNameToToken(name: string | undefined): string | undefined;
export function colorNameToToken(name: string | undefined): string | undefined {
  if (!name) return undefined;
  if (!colorsByName.has(name)) colorsByName.set(name, findColor(name));
  return colorsByName.get(name);
}

function findColor(name: string): string {
  if (Object.hasOwn(namesOutsideTable, name)) return namesOutsideTable[name];
  const key = Object.hasOwn(searchedNames, name) ? searchedNames[name] : name;
  // Longer names continue after an underscore: "brand" must match neither "brand_darker" nor "brand_raw".
  return (
    colorTokens.find(token => token.name.includes(`_sys_color_${key}`) && !token.name.includes(`${key}_`))?.value ??
    name
  );
}

/** Returns undefined if the text isn't a colour. */
export function parseColor(text: string): (Channels & { alpha: number }) | undefined {
  const hex = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(text)?.[1];
  if (hex) {
    const pairs = hex.length === 3 ? [...hex].map(digit => digit + digit) : hex.match(/../g)!;
    const [red, green, blue] = pairs.map(pair => parseInt(pair, 16));
    return { red, green, blue, alpha: 1 };
  }
  const channels = /^rgba?\(\s*(\d+)[\s,]+(\d+)[\s,]+(\d+)(?:[\s,/]+([\d.]+))?\s*\)$/i.exec(text);
  if (!channels) return paintColor(text);
  const [red, green, blue, alpha = 1] = channels.slice(1).map(channel => (channel ? Number(channel) : undefined));
  return { red: red!, green: green!, blue: blue!, alpha };
}

/** Paints the colour to read its channels: only the browser understands `color-mix()` and other colour spaces. */
function paintColor(text: string): (Channels & { alpha: number }) | undefined {
  const context = CSS.supports('color', text) && document.createElement('canvas').getContext('2d');
  if (!context) return undefined;
  context.fillStyle = text;
  context.fillRect(0, 0, 1, 1);
  const [red, green, blue, alpha] = context.getImageData(0, 0, 1, 1).data;
  return { red, green, blue, alpha: alpha / 255 };
}

const CACHE_TIME = 1000;
const white = { color: 'rgba(255, 255, 255, 1)', red: 255, green: 255, blue: 255, alpha: 1 };

let backgrounds = new WeakMap<Element, { lastChecked: number; color: BackgroundColor }>();

/** Forgets all measured backgrounds, so that the next contrast decision measures again. */
export function clearBackgroundColorCache(): void {
  backgrounds = new WeakMap();
}

/** The parent of an element; at the top of a shadow root, the host. */
const parentOf = (element: Element): Element | null => {
  const root = element.parentNode;
  return root instanceof ShadowRoot ? root.host : element.parentElement;
};

/** The background that an element sits on: its own or that of the nearest ancestor that paints one. */
export function getBackgroundColor(element: Element | null | undefined): BackgroundColor {
  if (!element) return { ...white };
  const known = backgrounds.get(element);
  if (known && Date.now() - known.lastChecked < CACHE_TIME) return known.color;

  const color = measureBackground(element);
  backgrounds.set(element, { lastChecked: Date.now(), color });
  return color;
}

function measureBackground(element: Element): BackgroundColor {
  const color = getComputedStyle(element).backgroundColor;
  const channels = color ? parseColor(color) : undefined;
  if (channels && channels.alpha > 0) return { color, ...channels, element };
  if (element === document.body || element === document.documentElement) return { ...white, element };
  return getBackgroundColor(parentOf(element));
}

/** The colour that shows through at an element: its background blended over the one behind it, or the forced colour. */
export function getBlendedBackgroundColor(
  element: Element | null | undefined,
  force = false,
  forcedColor = 'rgb(255,255,255)',
): Color {
  if (force) {
    const { red, green, blue } = parseColor(forcedColor) ?? white;
    return new Color(red, green, blue);
  }
  const front = getBackgroundColor(element);
  const back = getBackgroundColor(front.element && parentOf(front.element));
  const blend = (channel: keyof Channels) =>
    Math.round((1 - front.alpha) * back[channel] + front.alpha * front[channel]);
  return new Color(blend('red'), blend('green'), blend('blue'));
}

/** The colour behind an element, even at the top of a shadow root. */
export const getSurfaceBehind = (element: Element): Color => getBlendedBackgroundColor(parentOf(element));

function luminance({ red, green, blue }: Channels): number {
  const [r, g, b] = [red, green, blue].map(channel => {
    const share = channel / 255;
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

/** The contrast ratio to white, from 1 (white itself) to 21 (black). */
export function getContrastToWhite(color: string): number {
  const channels = parseColor(color);
  return channels ? 1.05 / (luminance(channels) + 0.05) : 1;
}

/** Below this luminance white text has the better contrast, above it black text. */
const MIDDLE_LUMINANCE = 0.179;

/** Whether a surface needs light text. False without a colour. */
export const isColorDark = (color: Channels | undefined): boolean => !!color && luminance(color) < MIDDLE_LUMINANCE;

/** Whether a surface needs dark text. False without a colour. */
export const isColorLight = (color: Channels | undefined): boolean => !!color && luminance(color) >= MIDDLE_LUMINANCE;

/**
 * Colours the text and icons of `zuv-button` elements: for high emphasis, or else as the host has configured. With
 * neither, an earlier colour is removed.
 */
export function setButtonIconColor(buttons: Iterable<Element>, highEmphasis: boolean): void {
  const color = highEmphasis ? colorReference('text_highEmphasis_onLight') : tembraConfig.get('iconColor');
  for (const button of buttons) {
    const root = button.shadowRoot ?? button;
    const text = root.querySelector<HTMLElement>('.zuv-button-inner');
    if (text) text.style.color = color ?? '';
    for (const icon of [...root.querySelectorAll('zuv-icon'), ...button.querySelectorAll('zuv-icon')]) {
      (icon as Element & { color?: string }).color = color;
    }
  }
}
