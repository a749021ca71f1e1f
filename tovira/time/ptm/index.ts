export * from '../store/ptm.reducers';
export * from './provide-ptm';
export * from './ptm-api';
export * from './ptm-constants';
export * from './ptm-employee-groups.service';
export * from './settings/ptm-settings.service';
export * from './settings/ptm-settings.slice';
export * from './timesheets/ptm-timesheets.slice';
