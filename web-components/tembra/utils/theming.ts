import { type TembraBrand, tembraConfig } from './config';

/** Pixels in one rem. */
export const BASE_FONT_SIZE = 16;

export type ClassMap = Record<string, boolean>;

/** The theme's brand settings, or null when the page has no theme. */
export function getThemeBrand(): TembraBrand | null {
  return tembraConfig.get('theme')?.brand ?? null;
}

/** The host classes that give an element the `--zuv-color-*` properties of a named colour. */
export function createColorClasses(color: string | null | undefined): ClassMap | undefined {
  return typeof color === 'string' && color ? { 'zuv-color': true, [`zuv-color-${color}`]: true } : undefined;
}

export function getClassMap(classes: string | (string | null | undefined)[] | null | undefined): ClassMap {
  const names = Array.isArray(classes) ? classes : (classes ?? '').split(' ');
  return Object.fromEntries(
    names
      .map(name => name?.trim())
      .filter(name => !!name)
      .map(name => [name, true]),
  );
}

/** Whether the element or one of its ancestors matches the selector. */
export function hostContext(selector: string, element: Element): boolean {
  return element.closest(selector) !== null;
}
