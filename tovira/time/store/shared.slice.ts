import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectTimeSharedState } from './time.selectors';

/**
 * Where the user's time off is, if they can choose: the main product (with requests, or only to look at), ptm or pta. Vaq
 * isn't among them, as its time off is shown next to the chosen product. `TIME_PRODUCT_FLAGS` says which the user has.
 */
export const TimeProduct = { CORE_ADD: 'CORE_ADD', PTM: 'PTM', PTA: 'PTA', CORE_VIEW: 'CORE_VIEW' } as const;
export type TimeProduct = keyof typeof TimeProduct;

export const OpenTimeProductSelector = createAction('[Time Off Hub] Open Time Product Selector');
export const TimeProductSelected = createAction(
  '[Time Off Hub] Time Product Selected',
  withPayload<{ product: TimeProduct }>(),
);

interface TimeSharedState {
  timeProducts: { lastSelectedProduct?: TimeProduct };
}

export const sharedReducer = createReducer<TimeSharedState>(
  { timeProducts: {} },
  on(TimeProductSelected, (_state, { payload }) => ({ timeProducts: { lastSelectedProduct: payload.product } })),
);

export const selectLastSelectedProduct = createSelector(
  selectTimeSharedState,
  shared => shared?.timeProducts.lastSelectedProduct,
);
