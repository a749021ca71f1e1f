export * from './line-clamp';
export * from './throttle';
export * from './truncate-lines.directive';
