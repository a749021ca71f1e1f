import { createAction, createFeature, createReducer, on } from '@ngrx/store';

/** The texts couldn't be loaded. @public */
export const LoadingTranslationTranscriptError = createAction('[i18n] Loading Translation Transcript Error');
/** Forgets that the texts couldn't be loaded. @public */
export const LoadingTranslationTranscriptReset = createAction('[i18n] Loading Translation Transcript Reset');

export const i18nFeature = createFeature({
  name: 'i18n',
  reducer: createReducer(
    { errorLoadingTranslationTranscript: false },
    on(LoadingTranslationTranscriptError, () => ({ errorLoadingTranslationTranscript: true })),
    on(LoadingTranslationTranscriptReset, () => ({ errorLoadingTranslationTranscript: false })),
  ),
});
