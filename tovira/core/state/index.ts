export * from './app.actions';
export * from './app.reducer';
export * from './core.feature';
export * from './employee-preferences.feature';
export * from './user-preference.reducer';
