/** Where the product app is served from: the shell serves all of the app's own pages from one origin. */
export const appOrigin = (page: Window): string => page.location.origin;

export const HELP_SITE = 'https://help.lumeno.example';
