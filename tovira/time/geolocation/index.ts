export * from './geolocation.effects';
export * from './geolocation.feature';
export * from './geolocation.service';
export * from './require-location.component';
export * from './watch-location';
