/*
 * Checks small rules from several areas of the core: labels of options, fallback texts, repeated
 * requests, the product tag in the address and the routes of pages. Each test is independent and
 * builds what it needs, with plain objects in place of the services that the rule only calls.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import type { ActivatedRoute } from '@angular/router';
import { defaultRetryOptions } from '@frame/http/retry-strategy';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { provideMockActions } from '@ngrx/effects/testing';
import { of } from 'rxjs';
import { AnalyticsEffects } from './analytics/analytics.effects';
import { PendoService } from './analytics/pendo.service';
import { ProblemToastService } from './http/problem-toast.service';
import { CodeDescriptionOptionMapper } from './options/code-description-option-mapper';
import { IonActivatedRouteService } from './root/ion-activated-route.service';
import { PendoAddTimeProductsTrackingUrlParams } from './state';

test('codes and descriptions become options', () => {
  // The items cover both parts, no item at all, only a code and only a description. The `null` is
  // dropped, so four items give three labels.
  const items = [{ code: 'A', description: 'Alpha' }, null, { code: 'B' }, { description: 'Gamma' }];
  const labels = (mapper: CodeDescriptionOptionMapper) => mapper.mapItems(items).map(({ label }) => label.value);
  expect(labels(new CodeDescriptionOptionMapper())).toEqual(['A - Alpha', 'B', 'Gamma']);
  // B keeps its code even when codes are switched off, because otherwise its label would be empty.
  expect(labels(new CodeDescriptionOptionMapper({ displayCodeInLabel: false }))).toEqual(['Alpha', 'B', 'Gamma']);
});

test('a notice never shows a key without a text', () => {
  const texts: Record<string, string> = { 'mobile.known': 'Known' };
  // A key without a text comes back unchanged, so the result equals the key. The fallback
  // `mobile.core.error` has no text here either, and is expected all the same.
  const translation = { instant: (key: string) => texts[key] ?? key };
  TestBed.configureTestingModule({ providers: [{ provide: TranslationService, useValue: translation }] });
  const toasts = TestBed.inject(ProblemToastService);
  expect(['mobile.known', '/error.unknown', '', null].map(key => toasts.getValidTranslationKey(key))).toEqual([
    'mobile.known',
    'mobile.core.error',
    'mobile.core.error',
    'mobile.core.error',
  ]);
});

// Angular reports status 0 when no response arrived. Like 503 and 429, that may pass with time,
// whereas 404 and 401 would probably recur.
test.each([
  [0, true],
  [503, true],
  [429, true],
  [404, false],
  [401, false],
])('a request that failed with %i is repeated: %s', (status, isRepeated) => {
  expect(defaultRetryOptions.retryIf!(new HttpErrorResponse({ status }))).toBe(isRepeated);
});

// The first case has two products and shows that `pta` decides the tag. In the last, a product
// that is present but `false` doesn't count.
test.each([
  [{ vaq: true, pta: true }, 'pta-time'],
  [{ core: true }, 'core-time'],
  [{ core: false }, undefined],
])('the products %j tag the address with %s', (products, timeProduct) => {
  const replaceQueryParams = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      AnalyticsEffects,
      provideMockActions(() => of(PendoAddTimeProductsTrackingUrlParams(products))),
      { provide: PendoService, useValue: {} },
      { provide: NavigationDataService, useValue: { replaceQueryParams } },
    ],
  });
  // Nothing else subscribes to the effect in this test. `of` emits synchronously, so the calls can
  // be checked on the next line.
  TestBed.inject(AnalyticsEffects).addTimeProductUrlPram$.subscribe();
  // Comparing the whole list of calls also proves that the address is changed just once, or not at
  // all without a time product.
  expect(replaceQueryParams.mock.calls).toEqual(timeProduct ? [[{ timeProduct }, false]] : []);
});

test('a page gets its own route each time it is shown', () => {
  const broker = TestBed.inject(IonActivatedRouteService);
  // The names matter: `toEqual` compares contents, so it couldn't tell empty objects apart.
  const [mine, other, again] = ['mine', 'other', 'again'].map(name => ({ name }) as unknown as ActivatedRoute);
  const page = {};
  const heard: unknown[] = [];
  // Each `{}` is a different page, since pages are told apart by identity. Updates for others,
  // before or after the subscription, mustn't be heard.
  broker.update({}, other);
  broker.getActivatedRoute(page).subscribe(route => heard.push(route));
  broker.update(page, mine);
  broker.update({}, other);
  broker.update(page, again);
  expect(heard).toEqual([mine, again]);
});
