import { DataKeys } from './constants';
import { LumenoCommon } from './lumeno-common';

// The sign-in app doesn't use the drawer's menu cache, so its library leaves this key out.
const { menuItemsTree: _menuItemsTree, ...COMMON } = DataKeys.COMMON;

window.LumenoCommon = { ...LumenoCommon, DataKeys: { ...DataKeys, COMMON: COMMON as typeof DataKeys.COMMON } };
