/** Scrolls smoothly, unless the user has asked the device for less movement. */
export function scrollToElement(element: Element | null, block: ScrollLogicalPosition): void {
  const wantsLessMotion = matchMedia('(prefers-reduced-motion: reduce)').matches;
  element?.scrollIntoView({ behavior: wantsLessMotion ? 'auto' : 'smooth', block });
}
