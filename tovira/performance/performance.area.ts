/*
 * Joins the pages of check-ins, feedback and talent into the area's routes, and provides the
 * area's texts together with the talent store.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideTexts } from '@tovira/ui/area-kit';
import { checkinsPages } from './checkins/checkins.routes';
import { feedbackPages } from './feedback/feedback.routes';
import type { performancePages } from './performance.pages';
import { provideTalentStore } from './talent/store/provide-talent-store';
import { talentPages } from './talent/talent.routes';
import texts from './texts.en.json';

export * from '@tovira/ui/area-kit';

/**
 * If two groups had the same key, the later spread would win.
 */
export const routes = pageRoutes<typeof performancePages>({
  ...checkinsPages,
  ...feedbackPages,
  ...talentPages,
});

export const provideArea = () => makeEnvironmentProviders([provideTexts(texts), provideTalentStore()]);
