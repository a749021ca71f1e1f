/*
 * Puts `LumenoCommon` on `window`, so scripts without imports can reach it.
 */
import { LumenoCommon } from './lumeno-common';

window.LumenoCommon = LumenoCommon;
