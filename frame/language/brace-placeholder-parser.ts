/*
 * Replaces placeholders in translated texts with parameter values, and leaves everything that
 * isn't a plain string to the library's parser.
 */
import { Injectable } from '@angular/core';
import { getValue, TranslateDefaultParser, type InterpolateFunction } from '@ngx-translate/core';

/**
 * At most one whitespace character fits on each side of the name, so "{a b}" stays as it is.
 */
const PLACEHOLDER = /\{\{(\s?[^{}\s]*\s?)\}\}|\{(\s?[^{}\s]*\s?)\}/g;

/** Fills in "{name}" and "{{name}}". Placeholders without a value are always shown in double braces. */
@Injectable({ providedIn: 'root' })
export class BracePlaceholderParser extends TranslateDefaultParser {
  override interpolate(text: string | InterpolateFunction, params?: Record<string, unknown>): string | undefined {
    if (typeof text !== 'string') return super.interpolate(text, params);
    // The replacer's result is inserted literally and not searched again, so "$&" or "{job}"
    // within a value stays.
    return text.replace(PLACEHOLDER, (_match, double?: string, single?: string) => {
      const name = double ?? single ?? '';
      const value = params && getValue(params, name.trim());
      // Only null and undefined count as missing; 0 and false are filled in. The untrimmed name
      // keeps "{{ job}}" as written.
      return (value ?? null) === null ? `{{${name}}}` : (this.formatValue(value) ?? '');
    });
  }
}
