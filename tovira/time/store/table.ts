export * from '@tovira/core/state/table';
