import { createFeatureSelector } from '@ngrx/store';
// Only the type: the slices import this file, and the reducer imports them.
import type { PayState } from './pay.reducer';

export const getPayFeatureState = createFeatureSelector<PayState>('pay');
