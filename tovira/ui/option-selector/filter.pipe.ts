/*
 * Narrows a list to the entries matching a search text, for use in templates. The pipe is pure, so
 * a list changed in place isn't filtered again; pass a new array.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';

/**
 * Keeps the items that contain the search text, ignoring case: in the item itself, or in the text at a dotted `path`.
 */
@Pipe({ name: 'plaFilter' })
export class FilterPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform<Item>(items: readonly Item[] | null | undefined, search?: string | null, path?: string): readonly Item[] {
    if (!items) return [];
    if (!search) return items;
    const wanted = search.toLowerCase();
    const steps = path?.split('.') ?? [];
    return items.filter(item => {
      // Without a path there are no steps, and the item itself is searched. With `label`, it is
      // the item's label; a missing step gives undefined, which matches nothing.
      const found = steps.reduce<unknown>((value, step) => (value as Record<string, unknown> | null)?.[step], item);
      return this.textsOf(found).some(text => typeof text === 'string' && text.toLowerCase().includes(wanted));
    });
  }

  private textsOf(found: unknown): unknown[] {
    if (typeof found === 'string') return [found];
    const { value, translationKey, interpolateParams } = (found ?? {}) as LocalizedString;
    // Both texts count, so a match in either keeps the item.
    return [value, translationKey && this.translation.instant(translationKey, interpolateParams)];
  }
}
