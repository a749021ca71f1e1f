import axe from 'axe-core';
import { page, userEvent } from 'vitest/browser';

export { page, userEvent };

const LIBRARY = '/web-components/dist/tembra/tembra.esm.js';
const READY = 'zuv-divider';

interface LibraryElement extends HTMLElement {
  componentOnReady(): Promise<unknown>;
}

let library: Promise<unknown> | undefined;
const mounted = new Set<HTMLElement>();

/** Loads the built library into the test page, as the shell's pages do. `mount` does it by itself. */
function loadLibrary(): Promise<unknown> {
  if (!library) {
    const script = Object.assign(document.createElement('script'), { type: 'module', src: LIBRARY });
    script.onerror = () => console.error(`${LIBRARY} is missing: run "npm run build:elements".`);
    document.head.append(script);
    library = customElements.whenDefined(READY);
  }
  return library;
}

/**
 * Puts markup into the page and returns its first element once all elements of the library in it have rendered.
 * It is removed after the test.
 */
export async function mount<E extends HTMLElement = HTMLElement>(markup: string): Promise<E> {
  await loadLibrary();
  const place = document.createElement('div');
  place.innerHTML = markup;
  document.body.append(place);
  mounted.add(place);
  await settled(place);
  return place.firstElementChild as E;
}

/**
 * Waits until the elements inside have loaded, including those that other elements render meanwhile, and until changed
 * properties have been rendered.
 */
export async function settled(inside: ParentNode = document): Promise<void> {
  const seen = new Set<LibraryElement>();
  let added = libraryElements(inside);
  do {
    await Promise.all(added.map(loaded));
    await nextFrame();
    await nextFrame();
    for (const element of added) seen.add(element);
    added = libraryElements(inside).filter(element => !seen.has(element));
  } while (added.length);
}

/** The next event of that name; start waiting before you cause it. */
export function nextEvent<T = unknown>(target: EventTarget, name: string): Promise<CustomEvent<T>> {
  return new Promise(resolve =>
    target.addEventListener(name, event => resolve(event as CustomEvent<T>), { once: true }),
  );
}

/** A list that grows with each event of that name. */
export function recordEvents<T = unknown>(target: EventTarget, name: string): CustomEvent<T>[] {
  const events: CustomEvent<T>[] = [];
  target.addEventListener(name, event => events.push(event as CustomEvent<T>));
  return events;
}

/** The first match in the element's shadow tree, or in its own children when it has none. */
export function inner<E extends Element = HTMLElement>(element: Element, selector: string): E {
  const found = (element.shadowRoot ?? element).querySelector<E>(selector);
  if (!found) throw new Error(`No "${selector}" inside <${element.localName}>.`);
  return found;
}

/** Fails with a readable list if the accessibility check finds problems in the element. */
export async function expectAccessible(element: Element): Promise<void> {
  finishTransitions();
  const { violations } = await axe.run(element, {
    // These judge whole pages, not an element on its own.
    rules: { region: { enabled: false }, 'page-has-heading-one': { enabled: false } },
  });
  const found = violations.flatMap(({ id, help, nodes }) => nodes.map(node => `${id}: ${help}\n  ${node.html}`));
  expect(found.join('\n')).toBe('');
}

/** If the pointer happens to be over an element, its colors may still be changing. */
function finishTransitions(): void {
  const shadowTrees = libraryElements(document).flatMap(({ shadowRoot }) => shadowRoot ?? []);
  const animations = [document, ...shadowTrees].flatMap(root => root.getAnimations());
  for (const animation of animations) if (animation instanceof CSSTransition) animation.finish();
}

/** Removes everything that was mounted; runs automatically after each test. */
function unmountAll(): void {
  for (const place of mounted) place.remove();
  mounted.clear();
}

function libraryElements(inside: ParentNode): LibraryElement[] {
  return Array.from(inside.querySelectorAll('*'))
    .flatMap(element => [element, ...(element.shadowRoot ? libraryElements(element.shadowRoot) : [])])
    .filter((element): element is LibraryElement => 'componentOnReady' in element);
}

/** Doesn't wait for an element that is removed from the page. */
async function loaded(element: LibraryElement): Promise<void> {
  let isReady = false;
  void element.componentOnReady().then(() => (isReady = true));
  while (!isReady && element.isConnected) await nextFrame();
}

function nextFrame(): Promise<unknown> {
  return new Promise(requestAnimationFrame);
}

afterEach(unmountAll);
