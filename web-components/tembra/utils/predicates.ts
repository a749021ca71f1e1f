/** An element of this library that can be told to take the focus. */
interface Focusable {
  setFocus(visible?: boolean): Promise<void>;
}

export function hasProperty<K extends string>(value: unknown, name: K): value is Record<K, unknown> {
  return typeof value === 'object' && value !== null && name in value;
}

export function hasSetFocus(value: unknown): value is Focusable {
  return hasProperty(value, 'setFocus');
}

export function hasMethod<K extends string>(
  value: unknown,
  name: K,
): value is Record<K, (...args: unknown[]) => unknown> {
  if (typeof value !== 'object' || value === null) {
    console.error(`Expected obj to have method: ${name} but it does not.`);
    return false;
  }
  return hasProperty(value, name) && typeof value[name] === 'function';
}

export function isElementNode(value: unknown): value is Element {
  return hasProperty(value, 'nodeType') && value.nodeType === Node.ELEMENT_NODE;
}

export function isTag(element: Element | null | undefined, tag: string): boolean {
  return element?.tagName.toLowerCase() === tag.toLowerCase();
}

/** Whether the element or one of its ancestors has the tag. */
export function isInsideTag(tag: string, element: Element): boolean {
  return element.closest(tag) !== null;
}
