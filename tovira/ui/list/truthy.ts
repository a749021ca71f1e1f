/** For inputs that take whatever a page has at hand: an error, a next page, a record. */
export const truthy = (value: unknown) => !!value;
