import { Directive, computed, inject, input } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { escapeHtml } from '../formats/escape-html';

/** Fills its element with a localized string. A translation may hold simple formatting; a `value` is plain text. */
@Directive({ selector: '[plaLocalizedString]', host: { '[innerHTML]': 'markup()' } })
export class LocalizedStringDirective {
  private readonly translation = inject(TranslationService);

  readonly plaLocalizedString = input<LocalizedString | null>();

  // The binding sanitises it.
  protected readonly markup = computed(() => {
    const text = this.plaLocalizedString();
    if (text?.value) return escapeHtml(String(text.value));
    return text?.translationKey ? this.translation.shownText(text.translationKey, text.interpolateParams) : '';
  });
}
