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

export function createPercentage(scale = numberMask.scale): MaskConfig {
  return { mask: 'numberMask%', lazy: true, blocks: { numberMask: { ...numberMask, scale } } };
}

/**
 * "-" makes an amount negative and "+" positive, wherever they are typed.
 * @param field the input of the mask: the caret of another one must not take the sign away
 */
export function createCurrency(scale = numberMask.scale, field?: HTMLInputElement): MaskConfig {
  const blocks = { num: { ...numberMask, scale } };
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
