import { Observable } from 'rxjs';

/** An address of a blob that holds as long as the subscription does. */
export function objectUrl(blob: Blob): Observable<string> {
  return new Observable(subscriber => {
    const url = URL.createObjectURL(blob);
    subscriber.next(url);
    return () => URL.revokeObjectURL(url);
  });
}
