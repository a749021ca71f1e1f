export * from './event-bus-action';
export * from './event-bus.service';
export type * from './logger';
export * from './lumeno-common-helper.service';
export * from './lumeno-persistence.service';
