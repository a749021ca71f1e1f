/** The first screen doesn't need this dialog. */
export const importTimeoutDialog = () => import('./accessibility-timeout.component');
