/*
 * Adds up pay lines and works out the take-home pay, rounded to cents.
 */
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { CalculatedLine, CalculatedPayStatement } from '../model-my-pay-api';

/**
 * Rounding removes binary residue such as that of 0.1 + 0.2; no lines give 0.
 */
export const totalOf = (lines: readonly CalculatedLine[]) =>
  roundDecimal(
    lines.reduce((sum, line) => sum + line.calculatedAmount, 0),
    2,
  );

/**
 * Subtracting rounded totals can leave residue again, hence another rounding.
 */
export const takeHomePayOf = ({ earnings, deductions, taxes }: CalculatedPayStatement) =>
  roundDecimal(totalOf(earnings) - totalOf(deductions) - totalOf(taxes), 2);
