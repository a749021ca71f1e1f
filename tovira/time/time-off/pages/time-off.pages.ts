// One file for all three: separately, the build would make a chunk for each combination of these pages.
export * from './balances.page';
export * from './requests-detail.page';
export * from './requests-list.page';
