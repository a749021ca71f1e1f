import type { Masked, MaskedDynamic } from 'imask';

/** Options of the `imask` package. */
export type MaskConfig = { mask: unknown } & Record<string, unknown>;

export const phone = { mask: '(000) 000-0000', lazy: true };
export const genericPhone = { mask: '0000000000' };
export const genericFloatMask = { mask: /^\d+\.?\d*$/ };
export const socialSecurity = { mask: '000-00-0000', lazy: true };
export const genricSocialSecurityMask = { mask: '000000000' };
export const genericCreditCardMask = { mask: '0000000000000000' };
export const creditCard = {
  mask: [
    { mask: '0000 000000 00000', lazy: true },
    { mask: '0000 0000 0000 0000', lazy: true },
  ],
};

export const numberMask = {
  mask: Number,
  scale: 2,
  min: 0,
  padFractionalZeros: true,
  normalizeZeros: true,
  thousandsSeparator: ',',
  radix: '.',
  mapToRadix: ['.'],
};

export function createNumber(scale = numberMask.scale): MaskConfig {
  if (scale > 0) return { ...numberMask, scale };
  // With a scale of 0, the engine drops only the point, and turns 12.5 into 125. So the point stays until the end.
  return { ...numberMask, scale: 1, padFractionalZeros: false, validate: (value: string) => !/\.\d/.test(value) };
}

export function createPercentage(scale?: number): MaskConfig {
  return { mask: 'numberMask%', lazy: true, blocks: { numberMask: createNumber(scale) } };
}

/**
 * "-" makes an amount negative and "+" positive, wherever they are typed.
 * @param field the input of the mask: the caret of another one must not take the sign away
 */
export function createCurrency(scale?: number, field?: HTMLInputElement): MaskConfig {
  const blocks = { num: createNumber(scale) };
  return {
    mask: ['$num', '-$num'].map(mask => ({ mask, lazy: true, blocks })),
    lazy: true,
    dispatch(appended: string, { compiledMasks: [positive, negative], value }: MaskedDynamic): Masked {
      const input = field ?? document.activeElement;
      const isAtStart = input instanceof HTMLInputElement && input.matches(':focus') && input.selectionStart === 0;
      if ((!appended && isAtStart) || appended === '+') return positive;
      return appended === '-' || (value + appended).startsWith('-') ? negative : positive;
    },
  };
}

export const percentage = createPercentage();
export const currency = createCurrency();
