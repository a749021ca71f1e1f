/*
 * Formats the number first and then puts it into the metric's translated unit text, so the
 * translation decides where the unit stands.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui';
import type { InsightMetric } from './insights-api';
import { METRIC_TEXTS } from './metrics';

/** A metric's value with its unit. */
@Pipe({ name: 'insightValue' })
export class InsightValuePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly numbers = inject(PlaNumberPipe);

  transform(value: number, metric: InsightMetric): string {
    // `unit` is a translation key, and its text takes the formatted number through the placeholder
    // `value`.
    return this.translation.instant(METRIC_TEXTS[metric].unit, { value: this.numbers.transform(value) });
  }
}
