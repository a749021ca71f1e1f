/** The version of the apps, as their log names it. */
export const APP_VERSION = '1.0.0';
/** The main product's handler in the drawer has a version of its own. */
export const HANDLER_VERSION = '2.33.0';
