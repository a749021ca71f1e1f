/** The signed-in user's session and company, for the areas: they don't import the sign-in app. */
export * from '@auth-flow/auth/auth-data.service';
export * from '@auth-flow/tenant/tenant-data.service';
export * from '@auth-flow/auth/auth-management.service';
export * from '@auth-flow/workforce/pzr-url-provider';
