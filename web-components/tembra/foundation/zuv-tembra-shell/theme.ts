import { type TembraTheme, getBrandOnLight } from '../../utils';
import { parseColor } from '../tokens/color-utilities';

const STYLE_ID = 'tembra-theming';

/** Puts the theme's colours over the library's own, in place of those of an earlier theme. */
export function applyTheme(theme: TembraTheme | undefined): void {
  document.getElementById(STYLE_ID)?.remove();
  const style = document.createElement('style');
  style.id = STYLE_ID;
  document.head.append(style);
  style.textContent = `:root { ${rules(theme).join(' ')} }`;
}

function rules(theme: TembraTheme | undefined): string[] {
  const { background, contrast } = theme?.brand ?? {};
  // Text, icons and marks on the page's light ground take this one.
  const onLight = getBrandOnLight(theme?.brand ?? null, { forText: true })?.background;
  const channels = isColor(onLight) ? parseColor(onLight) : undefined;
  return [
    ['--zuv_sys_color_brand', onLight],
    ['--zuv-color-brand', background],
    ['--zuv-color-brand-contrast', contrast],
  ]
    .filter((rule): rule is [string, string] => isColor(rule[1]))
    .map(([property, color]) => `${property}: ${color};`)
    .concat(channels ? `--zuv_sys_color_brand_rgb: ${channels.red}, ${channels.green}, ${channels.blue};` : []);
}

/** The company's colours come from the server: a value that isn't a colour could inject CSS rules. */
function isColor(value: string | undefined): value is string {
  return !!value && CSS.supports('color', value);
}
