/*
 * Brings together the routes of the schedules area and the providers that its pages need. The two
 * shared pages are imported directly, and a guard is given the product views for each. Pages of a
 * single product are imported when their route is opened, so their code isn't loaded before.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { withProductView } from '@tovira/core/root/product-view';
import { providePta } from '@tovira/time/pta';
import timeTexts from '@tovira/time/texts.en.json';
import { provideTexts } from '@tovira/ui/area-kit';
import { EmployeeSchedulePage } from './employee-schedule.page';
import { PtaScheduleEffects } from './pta/pta-schedule.effects';
import { PtaScheduleShiftSwapEffects } from './pta/swap/pta-shift-swap.effects';
import { employeeScheduleViews, teamScheduleViews } from './schedule-views';
import type { schedulesPages } from './schedules.pages';
import { TeamSchedulePage } from './team-schedule.page';
import texts from './texts.en.json';
import { provideVaqSchedules } from './vaq/provide-vaq-schedules';

export * from '@tovira/ui/area-kit';

/**
 * The type argument ties these entries to the declared pages. It is a type-only import, so it adds
 * no dependency at run time.
 */
export const routes = pageRoutes<typeof schedulesPages>({
  // Shared by the products
  EmployeeSchedulePage: { component: EmployeeSchedulePage, canActivate: [withProductView(employeeScheduleViews)] },
  TeamSchedulePage: { component: TeamSchedulePage, canActivate: [withProductView(teamScheduleViews)] },

  // Pta
  PtaShiftSwapItemDetailPage: {
    loadComponent: () =>
      import('./pta/swap/pta-shift-swap-item-detail.page').then(file => file.PtaShiftSwapItemDetailPage),
  },

  // Vaq
  VaqAvailabilityPage: {
    loadComponent: () => import('./vaq/availability/availability.page').then(file => file.VaqAvailabilityPage),
  },
  VaqScheduleDayPage: {
    loadComponent: () => import('./vaq/manager/schedule-day.page').then(file => file.VaqScheduleDayPage),
  },
});

/**
 * A function, so the providers are created when the area is set up and not on import. Both
 * products' providers are included, whichever of them the user has.
 */
export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(timeTexts, texts),
    // Pta
    providePta(),
    provideEffects(PtaScheduleEffects, PtaScheduleShiftSwapEffects),

    // Vaq
    provideVaqSchedules(),
  ]);
