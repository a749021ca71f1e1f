/** Where a date picker has room beside its field. */
export const popoverQuery = window.matchMedia('(min-width: 48em) and (min-height: 34em)');
/** Where it takes the whole screen. */
export const fullScreenQuery = window.matchMedia('(max-width: 30em), (max-height: 24em)');
