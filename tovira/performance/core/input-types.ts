/**
 * The GraphQL type of each input, such as `{ title: 'String!' }`. The mutations, the queries and the stand-in server are
 * built from it, because a GraphQL server ignores a variable that its mutation doesn't declare.
 */
export type InputTypes<Input> = Record<keyof Input, string>;

const list = (types: Record<string, string>, write: (name: string, type: string) => string) =>
  Object.entries(types)
    .map(([name, type]) => write(name, type))
    .join(' ');

/** For a query: `title dueDate`. */
export const namesOf = (types: Record<string, string>): string => list(types, name => name);

/** For the variables of a mutation: `$title: String! $dueDate: String`. */
export const variablesOf = (types: Record<string, string>): string => list(types, (name, type) => `$${name}: ${type}`);

/** For the arguments that a mutation passes on: `title: $title dueDate: $dueDate`. */
export const argumentsOf = (types: Record<string, string>): string => list(types, name => `${name}: $${name}`);

/** For a schema: `title: String! dueDate: String`. */
export const fieldsOf = (types: Record<string, string>): string => list(types, (name, type) => `${name}: ${type}`);
