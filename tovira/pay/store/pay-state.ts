import { createFeatureSelector } from '@ngrx/store';
// Only the type: the slices import this file, and "pay.slice.ts" imports them.
import type { PayState } from './pay.slice';

export const getPayFeatureState = createFeatureSelector<PayState>('pay');
