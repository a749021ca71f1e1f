import { createAction, createFeature, createReducer, on } from '@ngrx/store';

const LoadingTranslationTranscriptError = createAction('[i18n] Loading Translation Transcript Error');
const LoadingTranslationTranscriptReset = createAction('[i18n] Loading Translation Transcript Reset');

export const i18nFeature = createFeature({
  name: 'i18n',
  reducer: createReducer(
    { errorLoadingTranslationTranscript: false },
    on(LoadingTranslationTranscriptError, () => ({ errorLoadingTranslationTranscript: true })),
    on(LoadingTranslationTranscriptReset, () => ({ errorLoadingTranslationTranscript: false })),
  ),
});
