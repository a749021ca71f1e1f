/*
 * Pairs the flags of each product with a dynamic import of its clock, so that a clock's code is
 * requested only when its `load` runs; the page hands the list to `productView`.
 */
import type { ProductView } from '@tovira/core/root/product-view';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';

const flags = TIME_PRODUCT_FLAGS.TimeClockPage;

/** A user who has several clocks gets the first. */
export const timeClockViews: ProductView[] = [
  {
    flags: flags.PTA,
    load: () => import('./pta/pta-time-clock.component').then(file => file.PtaTimeClockComponent),
  },
  {
    flags: flags.PTM,
    load: () => import('./ptm/ptm-time-clock.component').then(file => file.PtmTimeClockComponent),
  },
  {
    flags: flags.VAQ,
    load: () => import('./vaq/vaq-time-clock.component').then(file => file.VaqTimeClockComponent),
  },
];
