export * from './workflow-api';
export * from './workflow.service';
