/** The error of a GraphQL operation that couldn't be sent. */
export class GraphQlClientError extends Error {
  override readonly name = 'GraphQlClientError';
  readonly isNotSent = true;
}
