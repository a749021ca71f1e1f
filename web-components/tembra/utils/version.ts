/** The library's version. The standalone build carries its own number, put in by `tools/build-elements.mjs`. */
export const designSystemVersion = '5.6.4';
