import type {} from '@shell/common/lumeno-common';

/** The window of the page, for all its modules. */
export const windowRef: Window = window;
