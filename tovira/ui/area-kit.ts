import { inject, provideEnvironmentInitializer } from '@angular/core';
import { DEFAULT_LANGUAGE, TranslationService, type TranslationTable } from '@frame/language';
import kitTexts from './texts.en.json';

/**
 * Components that nearly every page of an area needs. Each area's `*.area.ts` re-exports them, so that they are loaded
 * with it in one chunk. If only the pages imported them, the build would create a separate chunk for each combination
 * of pages.
 */
export { PlaSharedModule } from './shared-ui.module';

/**
 * Provides the English texts of an area's screens and of the kit. If an area shows parts of another area, it must add
 * that area's texts.
 */
export const provideTexts = (...tables: TranslationTable[]) =>
  provideEnvironmentInitializer(() =>
    inject(TranslationService).setLocale(DEFAULT_LANGUAGE, Object.assign({}, kitTexts, ...tables)),
  );
