import { colorTokens } from './colors';
import { scaleTokens } from './scales';
import { styleTokens } from './styles';

/** A named visual decision of the design system. */
export interface DesignToken {
  /** Begins with "$" when the token is a value; a style, which is a group of rules, has no "$" and no value. */
  name: string;
  /** The value as authored. */
  value: string;
  /** The same value normalised: colours as `rgb(...)` or `rgba(...)`, font names without quotes. */
  compiledValue: string;
  /** What a style takes, such as "$minHeight:0". */
  parameters?: string[];
}

/** Every token of the design system, in the order in which a search by name goes through them. */
export const designTokens: readonly DesignToken[] = [...colorTokens, ...scaleTokens, ...styleTokens];
