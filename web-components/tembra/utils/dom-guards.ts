/*
 * Runtime checks that throw unless a value is the expected kind of DOM object, and narrow its type
 * for the code after the call. The node, element and HTML element checks build on one another.
 */
import { hasProperty } from './predicates';

export function assertNode(value: unknown): asserts value is Node {
  if (!hasProperty(value, 'nodeType')) throw new Error('Node expected');
}

export function assertElement(value: unknown): asserts value is Element {
  assertNode(value);
  if (value.nodeType !== Node.ELEMENT_NODE) throw new Error('Element expected');
}

export function assertHTMLElement(value: unknown): asserts value is HTMLElement {
  assertElement(value);
  // An SVG element gets this far and fails here, as does an element from another frame's window.
  if (!(value instanceof HTMLElement)) throw new Error('Expected HTML Element');
}

export function assertHasValue(value: unknown): asserts value is { value: unknown } {
  if (!hasProperty(value, 'value')) throw new Error('Element does not have value property');
}

export function assertInputElement(value: unknown): asserts value is HTMLInputElement {
  if (!(value instanceof HTMLInputElement)) {
    throw new Error('Expected element to be HTMLInputElement but got a different instance');
  }
}
