import { readBrowserFacts } from '@frame/device';
import { environment } from '../environment';

/** Reports to the log service that the app could not start. Nothing reads the response. */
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

/**
 * The error as text, including its own fields, which JSON omits. An error that can't be serialised is still reported.
 */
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
