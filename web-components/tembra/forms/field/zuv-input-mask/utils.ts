import * as config from './config';

/** The formatted and the generic form of each type. */
const PRESETS: Record<string, [config.MaskConfig, config.MaskConfig]> = {
  phone: [config.phone, config.genericPhone],
  currency: [config.currency, config.genericFloatMask],
  'credit-card': [config.creditCard, config.genericCreditCardMask],
  percentage: [config.percentage, config.genericFloatMask],
  'social-security': [config.socialSecurity, config.genricSocialSecurityMask],
};

/** The generic form takes the same digits without formatting them. */
export function getZuvInputMaskConfig(type = '', generic = false): config.MaskConfig | undefined {
  return Object.hasOwn(PRESETS, type) ? PRESETS[type][generic ? 1 : 0] : undefined;
}

export const isMaskFloat = (type?: string) => type === 'currency' || type === 'percentage';
export const isMaskNumber = (type?: string) => isMaskFloat(type) || type === 'custom-number';
/** Whether the page gives the mask itself. @public */
export const isCustomMask = (type?: string) => type === 'custom-number' || type === 'custom-string';

/** Only the digits and points of a text. */
export const removeNonAlpha = (text?: string | null) => text?.replace(/[^\d.]/g, '') ?? '';
/** Whether a field is empty or holds an amount of zero. @public */
export const isInputEmpty = ({ value }: { value?: string | null }) => ['', '0.00'].includes(removeNonAlpha(value));

/** Gives a field the on-screen keyboard for its mask. */
export function setInputType(type: string | undefined, input: HTMLElement & { type: string }): string | undefined {
  if (!type) return undefined;
  const isDigits = ['phone', 'credit-card', 'social-security'].includes(type);
  input.type = isDigits ? 'tel' : 'text';
  input.setAttribute('inputmode', isDigits ? 'numeric' : isMaskFloat(type) ? 'decimal' : 'text');
  return input.type;
}
