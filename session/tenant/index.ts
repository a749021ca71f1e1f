export * as CompSettingsActions from './comp-settings.actions';
export * from './comp-settings.slice';
export * from './comp-settings.service';
export * from './provide-tenant';
export * from './tenant-configuration';
export * from './tenant-data.service';
export * from './tenant.slice';
export * from './tenant.service';
