import { Injectable } from '@angular/core';
import { getValue, TranslateDefaultParser, type InterpolateFunction } from '@ngx-translate/core';

const PLACEHOLDER = /\{\{(\s?[^{}\s]*\s?)\}\}|\{(\s?[^{}\s]*\s?)\}/g;

/** Fills "{name}" and "{{name}}" alike. One without a value comes out in double braces, whichever form it had. */
@Injectable({ providedIn: 'root' })
export class BracePlaceholderParser extends TranslateDefaultParser {
  override interpolate(text: string | InterpolateFunction, params?: Record<string, unknown>): string | undefined {
    if (typeof text !== 'string') return super.interpolate(text, params);
    return text.replace(PLACEHOLDER, (_match, double?: string, single?: string) => {
      const name = double ?? single ?? '';
      const value = params && getValue(params, name.trim());
      return (value ?? null) === null ? `{{${name}}}` : (this.formatValue(value) ?? '');
    });
  }
}
