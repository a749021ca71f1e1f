/*
 * Sets up offline punches for the whole app, without waiting for a page that uses them. It
 * registers the texts, gives the library its punch prompt and creates the module's providers in an
 * injector below the root.
 */
import {
  createEnvironmentInjector,
  importProvidersFrom,
  inject,
  type EnvironmentInjector,
  type Type,
} from '@angular/core';
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import kitTexts from '@tovira/ui/texts.en.json';
import timeTexts from '../../texts.en.json';
import { librarySettings } from '../library/session';
import { OfflineBannerComponent } from './offline-punch-entries';
import { PzrOfflinePunchModule } from './pzr-offline-punch.module';

/**
 * Users can punch from any page, even before an area has loaded its texts. Returns the banner for when there is no network.
 */
export function startOfflinePunch(root: EnvironmentInjector): Type<unknown> {
  const translation = root.get(TranslationService);
  // If both files have the same key, the text from `kitTexts` wins, because it is spread last.
  translation.setLocale(DEFAULT_LANGUAGE, { ...timeTexts, ...kitTexts });
  // A function, so the text is looked up when the prompt is needed and not now.
  librarySettings.punchPrompt = () => translation.instant('velquist.localAuthPunch');
  const isAppOfflineFactoryProvider = { useFactory: () => inject(Store).select(getIsOffline) };
  // The result needn't be kept: creating the injector already registers the state and starts the
  // effects.
  createEnvironmentInjector(
    [importProvidersFrom(PzrOfflinePunchModule.forRoot({ isAppOfflineFactoryProvider }))],
    root,
  );
  return OfflineBannerComponent;
}
