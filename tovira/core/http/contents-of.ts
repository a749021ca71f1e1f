/** `JSON.stringify` turns every file into "{}". */
const fileInWords = (_name: string, value: unknown) => (value instanceof File ? `${value.name}, ${value.size}` : value);

/** The same text for objects with the same contents. */
export const contentsOf = (input: object): string => JSON.stringify(input, fileInWords);

/** Also compares texts, numbers and undefined. */
export const haveSameContents = (one: unknown, other: unknown): boolean => contentsOf([one]) === contentsOf([other]);
