export * from './geolocation.effects';
export * from './geolocation.slice';
export * from './geolocation.service';
export * from './require-location.component';
export * from './watch-location';
