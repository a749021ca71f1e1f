export * from './confirm-dialog.component';
export * from './ends-with-page.directive';
export * from './error-banner.component';
export * from './follow';
export * from './localised-text-modal.component';
export * from './save-file';
export * from './tenant-date.pipes';
