/** Where a date picker has room beside its field. */
export const popoverQuery = window.matchMedia('(min-width: 48em) and (min-height: 34em)');
/** Where it takes the whole screen. Elsewhere it is as tall as its month. */
export const fullScreenQuery = window.matchMedia('(max-width: 20em), (max-height: 34em)');
