export * from '@shell/common/tms-tenant';
