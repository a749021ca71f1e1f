export * from './filter-bar.component';
export * from './filter-definition';
