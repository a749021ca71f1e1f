// One file for the build: their parts would be one for each mix of these pages.
export * from './balances.page';
export * from './requests-detail.page';
export * from './requests-list.page';
