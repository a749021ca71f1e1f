import { Observable } from 'rxjs';

/** The object URL of a blob, which is revoked on unsubscribe. */
export function objectUrl(blob: Blob): Observable<string> {
  return new Observable(subscriber => {
    const url = URL.createObjectURL(blob);
    subscriber.next(url);
    return () => URL.revokeObjectURL(url);
  });
}
