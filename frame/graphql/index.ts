// A separate folder, so that Apollo is loaded with the first screen that needs it, not at the start.
export * from './graphql-client';
export * from './graphql-client-error';
export * from './graphql-middleware.service';
