/** Whether the device is operated by touch; settled when the library loads. */
export const isTouchDevice = window.matchMedia('(pointer: coarse)').matches;
