import { readBrowserFacts } from '@frame/device';
import { environment } from '../environment';

/** Tells the log service that the app could not start. The answer, if any, is not read: the app is not there for it. */
export function reportStartFailure(error: unknown): void {
  const record = {
    msg: 'Bootstrap: failed to bootstrap App!',
    supportCode: null,
    correlationId: null,
    build: null,
    tenantId: null,
    device: readBrowserFacts(navigator.userAgent),
    version: environment.version,
    app: environment.appName,
    type: 'msg',
    log_context: { error: textOf(error) },
    lvl: 'error',
    timestamp: new Date().toISOString(),
  };
  const request = new XMLHttpRequest();
  request.open('POST', `${environment.logging.defaultUrl}/bulk/`);
  request.send(JSON.stringify(record));
  console.error(error);
}

/** An error's own fields, which JSON leaves out, as text. A failure that cannot be written still gets reported. */
function textOf(error: unknown): string {
  const fields =
    error instanceof Error
      ? Object.fromEntries(Object.getOwnPropertyNames(error).map(name => [name, error[name as keyof Error]]))
      : error;
  try {
    return JSON.stringify(fields, null, 2) ?? String(error);
  } catch {
    return String(error);
  }
}
