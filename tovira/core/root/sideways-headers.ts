/** An upright phone with its keyboard open is narrower. */
const ON_ITS_SIDE = '(max-height: 450px) and (min-width: 560px)';
/** Shorter movements are ignored, in pixels. */
const MOVEMENT = 24;
/** The header's own movement also scrolls the content. */
const SETTLING = 400;

/**
 * On a phone on its side, headers leave little of the content. There they make room while the user scrolls down, and come
 * back when they scroll up. The styles are in `tovira/styles.css`.
 */
export function hideHeadersSideways(document: Document): void {
  const followed = new WeakSet<Element>();
  const follow = async (event: Event) => {
    const content = event.composedPath().find(isPageContent);
    const header = content && headerOf(content);
    if (!header || !matchMedia(ON_ITS_SIDE).matches) return;
    // Undefined while the content is being rendered.
    const scroller = (await content.getScrollElement()) as HTMLElement | undefined;
    if (!scroller) return;
    // Another tab's content may be too short to be scrolled.
    if (scroller.scrollTop < MOVEMENT) header.classList.remove('is-away');
    if (followed.has(content)) return;
    followed.add(content);
    scroller.addEventListener('scroll', followScrolling(scroller, header), { passive: true });
  };
  for (const name of ['touchstart', 'wheel', 'keydown'])
    document.addEventListener(name, event => void follow(event), { capture: true, passive: true });
}

const isPageContent = (target: EventTarget): target is HTMLIonContentElement =>
  target instanceof Element && target.matches('ion-router-outlet ion-content');

/** A page's header and content may be in a component of their own, and the content also in a tab. */
function headerOf(content: Element): HTMLElement | null {
  const parent = content.parentElement;
  if (!parent || parent.matches('ion-router-outlet')) return null;
  return parent.querySelector<HTMLElement>(':scope > ion-header') ?? headerOf(parent);
}

function followScrolling(scroller: HTMLElement, header: HTMLElement): () => void {
  let last = scroller.scrollTop;
  let settledAt = 0;
  return () => {
    const end = scroller.scrollHeight - scroller.clientHeight;
    // On iPhones, the content bounces back from beyond its end.
    const top = Math.min(scroller.scrollTop, end);
    const isAtStart = top < MOVEMENT;
    const moved = top - last;
    if (Math.abs(moved) < MOVEMENT && !isAtStart) return;
    last = top;
    const isAway = header.classList.contains('is-away');
    const height = header.offsetHeight;
    const shouldBeAway = !isAtStart && moved > 0 && (isAway || end > 2 * height);
    if (shouldBeAway === isAway || (Date.now() < settledAt && !isAtStart)) return;
    settledAt = Date.now() + SETTLING;
    header.style.setProperty('--header-height', `${height}px`);
    header.classList.toggle('is-away', shouldBeAway);
  };
}
