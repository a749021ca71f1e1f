/** Servers may write an empty field as null, or leave it out. */
const isEmpty = (value: unknown) => value === null || value === '' || (Array.isArray(value) && !value.length);

/** `JSON.stringify` turns every file into "{}". */
const inWords = (name: string, value: unknown) => {
  if (value instanceof File) return `${value.name}, ${value.size}`;
  return name && isEmpty(value) ? undefined : value;
};

/** The same text for objects with the same contents. An empty field is the same as none. */
export const contentsOf = (input: object): string => JSON.stringify(input, inWords);

/** Also compares texts, numbers and undefined. */
export const haveSameContents = (one: unknown, other: unknown): boolean => contentsOf([one]) === contentsOf([other]);
