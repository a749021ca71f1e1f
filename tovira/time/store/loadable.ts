export * from '@tovira/core/state/loadable';
