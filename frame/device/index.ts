export * from './browser-facts';
export * from './device-details.service';
