import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';

// Making one takes far longer than using it, and the pipe runs with every change of its page.
const formatters = new Map<string, Intl.NumberFormat>();
function formatter(language: string, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = language + JSON.stringify(options);
  if (!formatters.has(key)) formatters.set(key, new Intl.NumberFormat(language, options));
  return formatters.get(key)!;
}

/** A number as the user's language writes it. Angular's own pipes would bring their tables into the app's start. Injectable. */
@Pipe({ name: 'plaNumber', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaNumberPipe implements PipeTransform {
  private readonly languages = inject(LanguageService);

  /** @param digits the least before the point, the least and the most after it, as in "1.0-3" */
  transform(value: number | null | undefined, digits = '1.0-3', options?: Intl.NumberFormatOptions): string {
    if (value == null) return '';
    const [minimumIntegerDigits, minimumFractionDigits, maximumFractionDigits] = digits.split(/[.-]/).map(Number);
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    const digitOptions = { minimumIntegerDigits, minimumFractionDigits, maximumFractionDigits };
    return formatter(language, { ...digitOptions, ...options }).format(value);
  }
}
