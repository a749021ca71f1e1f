export * from './feature-flag';
export * from './feature-flag-directory';
export * as FeatureFlagsActions from './feature-flags.actions';
export * from './feature-flags-api.service';
export * from './feature-flags-data.service';
export * from './feature-flags.module';
export * from './feature-flags.service';
