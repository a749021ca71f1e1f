/** A GraphQL operation that could not be sent. */
export class GraphQlClientError extends Error {
  override readonly name = 'GraphQlClientError';
}
