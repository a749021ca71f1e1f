/**
 * Types the locale modules as any, whatever is imported from them.
 */
declare module 'moment/locale/*';
