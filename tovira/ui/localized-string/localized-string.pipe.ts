import { Pipe, inject, type PipeTransform } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';

/** The `value` of a localized string, or else the translation of its key. Updates when the language changes. */
@Pipe({ name: 'plaLocalizedString', pure: false })
export class LocalizedStringPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(text: LocalizedString | null | undefined): string {
    if (text?.value) return text.value;
    return text?.translationKey ? this.translation.shownText(text.translationKey, text.interpolateParams) : '';
  }
}
