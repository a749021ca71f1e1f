import { Directive, computed, inject, input } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { escapeHtml } from '../formats/escape-html';

/** Shows a localized string in its element. Translations may contain simple formatting; a `value` is plain text. */
@Directive({ selector: '[plaLocalizedString]', host: { '[innerHTML]': 'markup()' } })
export class LocalizedStringDirective {
  private readonly translation = inject(TranslationService);

  readonly plaLocalizedString = input<LocalizedString | null>();

  // Angular sanitises the `innerHTML` binding.
  protected readonly markup = computed(() => {
    const text = this.plaLocalizedString();
    if (text?.value) return escapeHtml(String(text.value));
    return text?.translationKey ? this.translation.shownText(text.translationKey, text.interpolateParams) : '';
  });
}
