import { isUnanswered } from '@frame/http/request-timeout.interceptor';
import { lookFor } from '@tovira/core/http/record-writes';
import { catchError, defer, map, type MonoTypeOperatorFunction, type Observable } from 'rxjs';

/** How much earlier than on the device a punch may be on the server's clock. In milliseconds. */
const CLOCK_TOLERANCE = 120_000;

/**
 * For the request of a punch: if its response is lost, this looks for the punch in the latest list. Otherwise users would
 * punch again, and clock out.
 *
 * @param known the punches that were listed before
 */
export const orFoundIn = <Punch>(
  latest$: Observable<Punch[]>,
  known: readonly Punch[],
  timeOf: (punch: Punch) => string,
): MonoTypeOperatorFunction<Punch | null> =>
  function findIfLost(punch$) {
    return defer(() => {
      const after = Math.max(Date.now() - CLOCK_TOLERANCE, ...known.map(punch => Date.parse(timeOf(punch))));
      const find = (punches: Punch[]) => punches.find(punch => Date.parse(timeOf(punch)) > after);
      return punch$.pipe(
        catchError((error: unknown) => {
          if (!isUnanswered(error)) throw error;
          return lookFor(error, latest$.pipe(map(find)));
        }),
      );
    });
  };
