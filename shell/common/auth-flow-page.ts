import { DataKeys } from './constants';
import { LumenoCommon } from './lumeno-common';

// The sign-in app has no part in the drawer's menu cache, so its library does not name the key.
const { menuItemsTree: _menuItemsTree, ...COMMON } = DataKeys.COMMON;

window.LumenoCommon = { ...LumenoCommon, DataKeys: { ...DataKeys, COMMON: COMMON as typeof DataKeys.COMMON } };
