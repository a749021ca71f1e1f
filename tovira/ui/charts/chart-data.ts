export interface ChartDatum {
  /** Used if there is no `name`. */
  label?: string;
  name?: string | number;
  value: number;
  /** The formatted value. */
  subLabel?: string;
}

interface ColorScheme {
  domain: readonly string[];
}

export type ValueFormat = (value: number) => string;

/** Colours that stay apart for the colour-blind. */
export const COLOR_SCHEME: ColorScheme = {
  domain: ['blue', 'orange', 'green', 'pink', 'lightBlue', 'vermillion', 'yellow', 'charcoal'].map(
    name => `var(--zuv_sys_color_cvd_${name})`,
  ),
};

export const colorAt = ({ domain }: ColorScheme, index: number): string => domain[index % domain.length];

export const nameOf = ({ name, label }: ChartDatum): string => String(name ?? label ?? '');

/** The start and size of each value's share, as fractions of the total. Negative values count as 0. */
export function sharesOf(data: readonly ChartDatum[]): { start: number; share: number }[] {
  const sizes = data.map(({ value }) => (value > 0 ? value : 0));
  const total = sizes.reduce((sum, size) => sum + size, 0) || 1;
  let before = 0;
  return sizes.map(size => ({ start: ((before += size) - size) / total, share: size / total }));
}
