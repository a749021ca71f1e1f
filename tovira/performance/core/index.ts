export * from './no-access.component';
export * from './performance-api';
export * from './performance-graphql-client';
export * from './performance-permission.service';
export * from './performance-user.service';
export * from './performance.documents';
export * from './safe-get';
export * from './time-display.service';
