import { makeEnvironmentProviders } from '@angular/core';
import { pageRoutes } from '@frame/navigation';
import { provideEffects } from '@ngrx/effects';
import { providePta } from '@tovira/time';
import timeTexts from '@tovira/time/texts.en.json';
import { provideTexts } from '@tovira/ui/area-kit';
import { PtaScheduleEffects } from './pta/pta-schedule.effects';
import { PtaScheduleShiftSwapEffects } from './pta/swap/pta-shift-swap.effects';
import texts from './texts.en.json';
import { provideVaqSchedules } from './vaq/provide-vaq-schedules';

export * from '@tovira/ui/area-kit';

export const routes = pageRoutes({
  // Shared by the products
  EmployeeSchedulePage: {
    loadComponent: () => import('./employee-schedule.page').then(file => file.EmployeeSchedulePage),
  },
  TeamSchedulePage: { loadComponent: () => import('./team-schedule.page').then(file => file.TeamSchedulePage) },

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

export const provideArea = () =>
  makeEnvironmentProviders([
    provideTexts(timeTexts, texts),
    // Pta
    providePta(),
    provideEffects(PtaScheduleEffects, PtaScheduleShiftSwapEffects),

    // Vaq
    provideVaqSchedules(),
  ]);
