export * from './action-log';
export * from './log-inputs';
export * from './log-record';
export * from './log-text';
export * from './logger-persist.service';
export * from './logger.module';
export * from './logger.service';
