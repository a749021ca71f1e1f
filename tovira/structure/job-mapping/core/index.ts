export * from './banners';
export * from './feature-enabled-container.component';
export * from './job-mapping-api';
export * from './remote';
export * from './rights.service';
export * from './routes';
export * from './status.service';
