import { inject, provideEnvironmentInitializer } from '@angular/core';
import { DEFAULT_LANGUAGE, TranslationService, type TranslationTable } from '@frame/language';
import kitTexts from './texts.en.json';

/**
 * What nearly every page of an area shows. Exported again by each area's file it comes with that, in one piece: left to
 * the pages alone, the build cuts it into a file for each mix of pages that use the same part.
 */
export { PlaSharedModule } from './shared-ui.module';

/** The English texts of an area's screens, with the kit's. An area whose parts they show adds its own. */
export const provideTexts = (...tables: TranslationTable[]) =>
  provideEnvironmentInitializer(() =>
    inject(TranslationService).setLocale(DEFAULT_LANGUAGE, Object.assign({}, kitTexts, ...tables)),
  );
