export * from './persisted-state';
export * from './reducer-errors';
export * from './sign-out.effects';
export * from './state-sync.service';
export * from './user-data-features';
