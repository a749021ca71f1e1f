import { Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService, TranslationService } from '@frame/language';
import type { InsightMetric } from './insights-api';
import { METRIC_TEXTS } from './metrics';

export function injectNumberFormat(): (value: number) => string {
  const languages = inject(LanguageService);
  return value => value.toLocaleString(languages.normalizeToSupportedLanguage(languages.getCurrentLanguage()));
}

/** A metric's value with its unit. */
@Pipe({ name: 'insightValue' })
export class InsightValuePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly format = injectNumberFormat();

  transform(value: number, metric: InsightMetric): string {
    return this.translation.instant(METRIC_TEXTS[metric].unit, { value: this.format(value) });
  }
}
