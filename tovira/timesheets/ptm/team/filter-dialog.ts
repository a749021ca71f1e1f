import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { ModalController, oneAtATime } from '@frame/ui/overlays';

/** Gives the function that opens the filters of the team's timesheets. */
export function injectFilterDialog(): () => Promise<void> {
  const modals = inject(ModalController);
  const translation = inject(TranslationService);
  return oneAtATime(async () => {
    const modal = await modals.create({
      component: (await import('./ptm-team-timesheets-filter.component')).PtmTeamTimesheetsFilterComponent,
      cssClass: 'tmb-form',
      htmlAttributes: { 'aria-label': translation.instant('mobile.filter.filters') },
    });
    await modal.present();
  });
}
