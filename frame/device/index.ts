export * from './browser-facts';
export * from './device-details.service';
export * from './random-uuid';
