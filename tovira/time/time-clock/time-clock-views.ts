import type { ProductView } from '@tovira/core/root/product-view';

/** A user who has several clocks gets the first. */
export const timeClockViews: ProductView[] = [
  {
    flags: ['PTA_MYSELF_MOBILE_CLOCK_VIEW'],
    load: () => import('./pta/pta-time-clock.component').then(file => file.PtaTimeClockComponent),
  },
  {
    flags: ['PTM_MYSELF_PUNCH_VIEW'],
    load: () => import('./ptm/ptm-time-clock.component').then(file => file.PtmTimeClockComponent),
  },
  {
    flags: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW'],
    load: () => import('./vaq/vaq-time-clock.component').then(file => file.VaqTimeClockComponent),
  },
];
