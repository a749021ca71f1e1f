import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';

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
    return value.toLocaleString(language, {
      minimumIntegerDigits,
      minimumFractionDigits,
      maximumFractionDigits,
      ...options,
    });
  }
}
