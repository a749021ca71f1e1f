export * from '@frame/http/default-retry-options';
export * from './error-dialog.service';
export * from './problem-toast.service';
