export * from './banner.component';
export * from './banner.service';
export * from './warning.component';
