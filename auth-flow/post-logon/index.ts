export * from './post-logon-records';
export * from './post-logon.component';
export * from './post-logon.effects';
export * from './post-logon.service';
export * from './velquist-post-logon.service';
export * from './vlq-local-auth.service';
