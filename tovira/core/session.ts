/**
 * The signed-in user's session and company. Areas import them from here, because they may not import the sign-in app.
 */
export * from '@auth-flow/auth/auth-data.service';
export * from '@auth-flow/tenant/tenant-data.service';
export * from '@auth-flow/auth/auth-management.service';
export * from '@auth-flow/workforce/pzr-url-provider';
