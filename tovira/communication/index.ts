export * from './inbox/inbox-api';
export * from './inbox/inbox.actions';
export * from './insights/insights-api';
export * from './insights/insights-base.service';
export * from './permissions/permissions-api';
export * from './permissions/web-permissions.facade';
