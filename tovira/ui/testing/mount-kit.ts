/*
 * Prepares Angular's test bed for showing one component in a real page. `mountKit` defines the
 * custom elements, configures providers with small plain objects for logging, environment and
 * language, creates the component and hands back its instance once the fixture is stable. Texts
 * come from a table merged out of the frame's texts, the ones written here and the kit's own, and
 * a test can pass others that win over all of them.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { LoggerService, environment } from '@frame/contracts';
import { LanguageService, TranslationService } from '@frame/language';
import frameTexts from '@frame/language/texts.en.json';
import { provideIonic } from '@frame/ui/provide-ionic';
import { provideStore } from '@ngrx/store';
import { defineCustomElements } from 'tembra/loader';
import kitTexts from '../texts.en.json';

/**
 * Later entries win: a key in `kitTexts` replaces the same key above it.
 */
const texts: Record<string, string> = {
  ...frameTexts,
  'mobile.common.loadMoreFailed': 'Couldn’t load more.',
  'mobile.common.more': 'More',
  'mobile.common.tryAgain': 'Try again',
  'mobile.filter.filters': 'Filters',
  'mobile.form.discard.confirm': 'Discard',
  'mobile.form.discard.keepEditing': 'Keep editing',
  'mobile.form.discard.message': 'What you’ve entered will be lost.',
  'mobile.form.discard.question': 'Close without saving?',
  'mobile.form.discard.unconfirmed.question': 'Close the form?',
  'mobile.form.sending.leave': 'Leave',
  'mobile.form.sending.question': 'Still being sent',
  'mobile.form.sending.wait': 'Wait',
  'mobile.form.unconfirmed': 'We couldn’t confirm that your change was saved.',
  'mobile.navigation.back': 'Back',
  'mobile.search.noResultsMessage': 'No results found',
  'mobile.search.resultCount': 'Results: {{count}}',
  'pellora.Delete': 'Delete',
  'pellora.Required': 'Required',
  'pellora.ShowMore': 'Show more',
  'pellora.Submit': 'Submit',
  ...kitTexts,
};

/** Shows a component as a page in the browser, in English, with the real elements and overlays. */
export async function mountKit<Page>(component: Type<Page>, otherTexts: Record<string, string> = {}): Promise<Page> {
  // A key found nowhere is shown as itself. "Results: {{count}}" with a count of 3 becomes
  // "Results: 3", and a placeholder without a parameter becomes "undefined".
  const instant = (key: string, params: Record<string, unknown> = {}) =>
    (otherTexts[key] ?? texts[key] ?? key).replace(/{{(\w+)}}/g, (_, name) => String(params[name]));
  await defineCustomElements();
  // The real method is borrowed without constructing its class, so what it reads through `this`
  // comes from the object provided below.
  const { fromLocalizedStringInstant } = TranslationService.prototype;
  TestBed.configureTestingModule({
    providers: [
      provideIonic({ animated: false }),
      provideRouter([]),
      provideStore(),
      { provide: environment, useValue: { defaultPageSize: 30 } },
      { provide: LoggerService, useValue: console },
      { provide: TranslationService, useValue: { instant, shownText: instant, fromLocalizedStringInstant } },
      {
        provide: LanguageService,
        useValue: { getCurrentLanguage: () => 'en-US', normalizeToSupportedLanguage: () => 'en-US' },
      },
    ],
  });
  // Overlays can sit in the document outside the component, so they are removed separately or a
  // later test could find them.
  onTestFinished(() =>
    document.querySelectorAll('ion-action-sheet, ion-alert, ion-modal').forEach(overlay => overlay.remove()),
  );
  const fixture = TestBed.createComponent(component);
  await fixture.whenStable();
  return fixture.componentInstance;
}
