// A folder of its own: the client comes with the first screen that needs it, not with the app's start.
export * from './graphql-client';
export * from './graphql-client-error';
export * from './graphql-middleware.service';
