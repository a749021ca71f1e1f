export * from '@auth-flow/auth/biometrics.service';
export * from '@auth-flow/auth/session-management.service';
export * from '@auth-flow/workforce/pzr-navigation.service';
export * from '@auth-flow/workforce/workforce-menu';
