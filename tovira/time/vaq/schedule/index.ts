export * from './availability.slice';
export * from './change-requests.slice';
export * from './employee-schedule.actions';
export * from './schedule-payloads';
export * from './team-schedule.actions';
export * from './vaq-schedule-api';
export * from './vaq-schedule.slice';
