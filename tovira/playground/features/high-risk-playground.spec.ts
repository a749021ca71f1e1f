/*
 * Checks which typed texts reach the high-risk time and which leave it at 180, by running the page
 * class without rendering its template.
 */
import { TestBed } from '@angular/core/testing';
import { FeatureFlagsService } from '@frame/feature-flags';
import { HighRiskFeatureConfigurationService } from '@session/auth/auth-management.service';
import { of } from 'rxjs';
import { HighRiskPlaygroundPage } from './high-risk-playground.page';

// A row expecting 180 is one where setValue writes nothing. In the last row 9000 would be a usable
// number, so only the switched-off flag holds it back.
test.each([
  ['90s', true, 90],
  ['1.9', true, 1],
  [' -30', true, -30],
  ['0', true, 180],
  ['soon', true, 180],
  ['9000', false, 180],
])('"%s" with hidden features %s makes the high-risk time %i seconds', (seconds, isOn, expected) => {
  // of(isOn) emits at once on subscription, so mayChange() already has its value when setValue
  // runs.
  TestBed.configureTestingModule({ providers: [{ provide: FeatureFlagsService, useValue: { isOn: () => of(isOn) } }] });
  // The page calls inject and toSignal in its field initializers, which throw outside an injection
  // context.
  const page = TestBed.runInInjectionContext(() => new HighRiskPlaygroundPage());
  page.form.setValue({ seconds });
  page.setValue();
  expect(TestBed.inject(HighRiskFeatureConfigurationService).highRiskTimeToAuthRequiredInSeconds).toBe(expected);
});
