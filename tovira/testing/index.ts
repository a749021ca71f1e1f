export * from './played-app';
export * from './played-gateway';
