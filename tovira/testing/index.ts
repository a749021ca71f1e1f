export * from './test-app';
export * from './fake-gateway';
