export * from './change';
export * from './edit-translations';
export * from './ends-with-page.directive';
export * from './error-banner.component';
export * from './follow';
export type * from './localised-text-modal.component';
export * from './position-status-labels';
export * from './submission';
export * from './tenant-date.pipes';
