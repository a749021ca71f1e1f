/*
 * Formats a number of bytes as a figure with at most one decimal, followed by the translated unit
 * that suits its size.
 */
import { type ByteUnit, formatNumber, tembraConfig, toByteUnit, translateComponentText } from '../../utils';

const UNITS: Record<ByteUnit, [key: string, english: string]> = {
  bit: ['FILE_SIZE_UNITS.BIT_UNIT.message', 'bits'],
  byte: ['FILE_SIZE_UNITS.BYTE_UNIT.message', 'bytes'],
  kb: ['FILE_SIZE_UNITS.KB_UNIT.message', 'KB'],
  mb: ['FILE_SIZE_UNITS.MB_UNIT.message', 'MB'],
  gb: ['FILE_SIZE_UNITS.GB_UNIT.message', 'GB'],
};

/** The abbreviation of a unit, or its word where it has none. */
export function fileSizeUnit(unit: ByteUnit, count: number): string {
  return translateComponentText(tembraConfig.get('_t'), ...UNITS[unit], { count, context: 'abbr' });
}

export function formatFileSize(bytes: number): string {
  // Zero is not converted but goes straight to the unit byte, and so does NaN, which is also shown
  // as 0.
  const { value, unit } = bytes ? toByteUnit(bytes) : { value: 0, unit: 'byte' as const };
  return `${formatNumber(value, { maximumFractionDigits: 1 })} ${fileSizeUnit(unit, value)}`;
}
