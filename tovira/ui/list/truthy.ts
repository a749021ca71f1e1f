/** For boolean inputs that also accept other values: an error, a next page, a record. */
export const truthy = (value: unknown) => !!value;
