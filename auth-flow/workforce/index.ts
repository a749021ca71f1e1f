export * from './pzr-navigation.service';
export * from './pzr-url-provider';
export * from './workforce-configuration';
export * from './workforce-menu';
