/** Marks a presented overlay; what is shown is read from the document by it. */
export const PRESENTED = 'zuv-overlay-presented';

/**
 * The stacking level of an overlay that is just being presented: the number of presented overlays, itself included, but
 * always higher than each of them.
 */
export function getStackingLevel(host: HTMLElement): number {
  const presented = Array.from(document.querySelectorAll<HTMLElement>(`.${PRESENTED}`));
  const others = presented.filter(other => other !== host);
  return Math.max(others.length + 1, ...others.map(other => levelOf(other) + 1));
}

const BASE_Z_INDEX = 20_000;

function levelOf(overlay: HTMLElement & { indexModifier?: number }): number {
  const level = Number(overlay.style.zIndex) - BASE_Z_INDEX - (overlay.indexModifier ?? 0);
  return level > 0 ? level : 0;
}

export function getZIndex(level: number, indexModifier: number): string {
  return String(BASE_Z_INDEX + level + indexModifier);
}
