import { createAction, createFeature, createReducer, on } from '@ngrx/store';

// For code that loads a transcript of the texts. This app loads them without one.
export const LoadingTranslationTranscriptError = createAction('[i18n] Loading Translation Transcript Error');
export const LoadingTranslationTranscriptReset = createAction('[i18n] Loading Translation Transcript Reset');

export const i18nFeature = createFeature({
  name: 'i18n',
  reducer: createReducer(
    { errorLoadingTranslationTranscript: false },
    on(LoadingTranslationTranscriptError, () => ({ errorLoadingTranslationTranscript: true })),
    on(LoadingTranslationTranscriptReset, () => ({ errorLoadingTranslationTranscript: false })),
  ),
});
