export * from '@shell/common/lumeno-tenant';
