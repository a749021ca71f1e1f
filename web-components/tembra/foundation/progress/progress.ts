import { forceUpdate } from '@stencil/core';
import { colorNameToToken, debounceByKey, getBrandOnLight } from '../../utils';

/** How much of the work is done, 1 for all of it. `value` counts from 0, not from `min`. */
export function getFraction(value: number, min: number, max: number): number {
  return max === min ? Number(value >= max) : value / (max - min);
}

export const formatPercent = (fraction: number) => `${Math.round(100 * fraction)}%`;

/** The brand's colour, or the colour of success where the page has no theme. */
export const getIndicatorColor = () => getBrandOnLight()?.background ?? colorNameToToken('success');

/** Hides the announced value again once it has stopped changing. */
export function withdrawAnnouncement(indicator: { hideLiveRegion: boolean }): void {
  debounceByKey(() => {
    indicator.hideLiveRegion = true;
    forceUpdate(indicator);
  });
}
