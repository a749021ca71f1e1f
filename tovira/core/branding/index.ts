export * from './branding-api.service';
export * from './custom-branding.facade';
export * from './custom-branding.module';
