export * from './team/reports-to.component';
