let count = 0;

/** An id that no other select of the page has, of either kind. */
export function createSelectId(): string {
  return `zuvsel-${count++}`;
}
