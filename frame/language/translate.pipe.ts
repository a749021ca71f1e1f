/*
 * Shows translations in templates through a signal that is kept between calls.
 */
import { computed, inject, Pipe, type PipeTransform, type Signal } from '@angular/core';
import type { TranslationParams } from '@frame/contracts/localized-string';
import { equals } from '@ngx-translate/core';
import { TranslationService } from './translation.service';

/** Translates a key, as in `{{ 'pellora.OK' | translate }}`. Updates when the language changes. */
@Pipe({ name: 'translate', pure: false })
export class TranslatePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private held?: { key: string; params?: TranslationParams; text: Signal<string> };

  transform(key: string | null | undefined, params?: TranslationParams): string {
    if (!key) return '';
    // An impure pipe runs at each check of the view. Parameters are compared by content, so pass a
    // new object rather than change the old one.
    if (this.held?.key !== key || !equals(this.held.params, params)) {
      this.held = { key, params, text: computed(() => this.translation.shownText(key, params)) };
    }
    // Reading the signal here lets Angular update the view when the text changes.
    return this.held.text();
  }
}
