import { Injectable, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { TIME_PRODUCT_FLAGS, timeProductsOf } from '@tovira/core/root/time-products';
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { selectLastSelectedProduct, type TimeProduct } from '../store/shared.slice';

const NO_FLAGS: readonly FeatureFlagId[] = [];
/** Vaq is no choice: its time off is shown next to that of the chosen product. */
const { VAQ: VAQ_FLAGS, ...PRODUCT_FLAGS } = TIME_PRODUCT_FLAGS.TimeOffPage;
const TEAM_FLAGS = TIME_PRODUCT_FLAGS.TeamTimeOffPage;
export type TeamTimeProduct = keyof typeof TEAM_FLAGS;

/** Core time off is listed once: with requests if the user may make any, otherwise read-only. */
function productsOf(flags: readonly FeatureFlagId[]): TimeProduct[] {
  const products = timeProductsOf<TimeProduct>(PRODUCT_FLAGS, flags);
  return products.filter(product => product !== 'CORE_VIEW' || !products.includes('CORE_ADD'));
}

/** The translation key of what the hub's header calls a product. Empty if it shows no name. */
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
  private readonly teamFlags = toSignal(this.flags.getEnabledFlags(Object.values(TEAM_FLAGS).flat()), {
    initialValue: NO_FLAGS,
  });

  readonly enabledTimeProductFlags$ = this.flags.getEnabledFlags(Object.values(PRODUCT_FLAGS).flat());
  readonly enabledFlags = toSignal(this.enabledTimeProductFlags$, { initialValue: NO_FLAGS });
  readonly products = computed(() => productsOf(this.enabledFlags()));

  /**
   * The user's last choice if they still have that product, otherwise the first one. Undefined if they only have vaq.
   */
  readonly product = computed(
    () => this.products().find(product => product === this.lastSelected()) ?? this.products().at(0),
  );
  readonly showsCore = computed(() => this.product() === 'CORE_ADD' || this.product() === 'CORE_VIEW');
  /** For an employee whom a manager opens. */
  readonly showsVaq = toSignal(this.flags.hasAny(VAQ_FLAGS), { initialValue: false });
  readonly showsOwnVaq = toSignal(this.flags.hasAny(['VAQ_MYSELF_TIME_OFF_VIEW']), { initialValue: false });

  /** The product whose team requests a manager sees: the one chosen on the hub if the manager has a team there. */
  readonly teamProduct = computed(() => {
    const led = timeProductsOf<TeamTimeProduct>(TEAM_FLAGS, this.teamFlags());
    return led.find(product => product === this.product()) ?? led.at(0);
  });

  /** Users who lead a team in ptm and have time off in no other product get the ptm hub instead of the shared one. */
  readonly hasPtmHub = computed(
    () => this.products().join() === 'PTM' && this.teamProduct() === 'PTM' && !this.showsOwnVaq(),
  );

  hasMultipleTimeProducts(): Observable<boolean> {
    return this.enabledTimeProductFlags$.pipe(
      map(flags => productsOf(flags).length > 1),
      distinctUntilChanged(),
    );
  }
}
