export * from './clear-user-data.effects';
export * from './persisted-state';
export * from './reducer-errors';
export * from './state-sync.service';
export * from './user-data-features';
