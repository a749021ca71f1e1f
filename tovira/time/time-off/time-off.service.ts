import { Injectable, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { selectLastSelectedProduct, type TimeProduct } from '../store/shared.slice';

/** In the order in which users can choose them. */
const PRODUCT_FLAGS: Record<TimeProduct, FeatureFlagId> = {
  CORE_ADD: 'CORE_MYSELF_TIME_OFF_ADD',
  PTM: 'PTM_MYSELF_TIME_OFF_VIEW',
  PTA: 'PTA_MYSELF_TIME_OFF_VIEW',
  CORE_VIEW: 'CORE_MYSELF_TIME_OFF_VIEW',
};

const NO_FLAGS: readonly FeatureFlagId[] = [];
const TEAM_FLAGS = { PTA: 'PTA_TEAM_TIME_OFF_VIEW', PTM: 'PTM_TEAM_VIEW', VAQ: 'VAQ_TEAM_TIME_OFF_VIEW' } as const;
export type TeamTimeProduct = keyof typeof TEAM_FLAGS;

/** With any of these flags, the time off of the workforce-management product is shown next to the selected product. */
const VAQ_TIME_OFF_FLAGS: FeatureFlagId[] = [
  'VAQ_MYSELF_TIME_OFF_VIEW',
  'VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW',
  'VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT',
];

/** Core time off is listed once: with requests if the user may make any, otherwise read-only. */
function productsOf(flags: readonly FeatureFlagId[]): TimeProduct[] {
  const products = (Object.keys(PRODUCT_FLAGS) as TimeProduct[]).filter(product =>
    flags.includes(PRODUCT_FLAGS[product]),
  );
  return products.filter(product => product !== 'CORE_VIEW' || !products.includes('CORE_ADD'));
}

/** The translation key that names a product among those of the flags; empty where it has no name. */
export function timeProductLabel(product: TimeProduct | undefined, flags: readonly FeatureFlagId[]): string {
  if (flags.includes('CORE_MYSELF_TIME_OFF_ADD'))
    return product && product !== 'CORE_VIEW' ? PRODUCT_NAMES[product] : '';
  if (!flags.includes('CORE_MYSELF_TIME_OFF_VIEW')) return '';
  return product === 'CORE_VIEW' ? PRODUCT_NAMES.CORE_VIEW : 'mobile.time.timeoff.timeOffRequest';
}

export const PRODUCT_NAMES: Record<TimeProduct, string> = {
  CORE_ADD: 'mobile.home.timeOff',
  PTM: 'mobile.time.timeoff.timeOffPtm',
  PTA: 'mobile.time.timeoff.timeOffPta',
  CORE_VIEW: 'mobile.time.timeoff.timeOffView',
};

/** The products in which the user has time off, and which of them the pages show. */
@Injectable({ providedIn: 'root' })
export class TimeOffService {
  private readonly flags = inject(FeatureFlagsService);
  private readonly lastSelected = inject(Store).selectSignal(selectLastSelectedProduct);
  private readonly teamFlags = toSignal(this.flags.getEnabledFlags(Object.values(TEAM_FLAGS)), {
    initialValue: NO_FLAGS,
  });

  readonly enabledTimeProductFlags$ = this.flags.getEnabledFlags(Object.values(PRODUCT_FLAGS));
  readonly enabledFlags = toSignal(this.enabledTimeProductFlags$, { initialValue: NO_FLAGS });
  readonly products = computed(() => productsOf(this.enabledFlags()));

  /**
   * The user's last choice if they still have that product, otherwise the first one. Undefined if they only have vaq.
   */
  readonly product = computed(
    () => this.products().find(product => product === this.lastSelected()) ?? this.products().at(0),
  );
  readonly showsCore = computed(() => this.product() === 'CORE_ADD' || this.product() === 'CORE_VIEW');
  readonly showsVaq = toSignal(this.flags.hasAny(VAQ_TIME_OFF_FLAGS), { initialValue: false });

  /** The product whose team requests a manager sees: the one chosen on the hub if the manager has a team there. */
  readonly teamProduct = computed(() => {
    const led = (Object.keys(TEAM_FLAGS) as TeamTimeProduct[]).filter(product =>
      this.teamFlags().includes(TEAM_FLAGS[product]),
    );
    return led.find(product => product === this.product()) ?? led.at(0);
  });

  /** Users who lead a team in ptm and have time off in no other product get the ptm hub instead of the shared one. */
  readonly hasPtmHub = computed(
    () => this.products().join() === 'PTM' && this.teamProduct() === 'PTM' && !this.showsVaq(),
  );

  hasMultipleTimeProducts(): Observable<boolean> {
    return this.enabledTimeProductFlags$.pipe(
      map(flags => productsOf(flags).length > 1),
      distinctUntilChanged(),
    );
  }
}
