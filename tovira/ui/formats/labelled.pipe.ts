import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';

/** "Goal: 20" in the user's language: French also has a space before the colon. Can be injected. */
@Pipe({ name: 'plaLabelled', pure: false })
@Injectable({ providedIn: 'root' })
export class LabelledPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(label: string, value: string | number | null | undefined): string {
    return this.translation.instant('mobile.common.labelled', { label, value: value ?? '' });
  }
}
