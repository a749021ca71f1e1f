export * from '@auth-flow/auth/auth-management.service';
