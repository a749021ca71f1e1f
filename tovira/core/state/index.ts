export * from './app.actions';
export * from './app.reducer';
export * from './core.slice';
export * from './employee-preferences.slice';
export * from './user-preference.slice';
