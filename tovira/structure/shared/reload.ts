import { keepCurrent } from '@frame/state/shown-data';

const no = () => false;

/**
 * Loads a page's data again by itself: after a failure, which the page's own banner tells, and after a change whose
 * response was lost.
 *
 * @param isLoaded whether the page shows data that may be old while it is loading
 */
export function reloadWhenOutdated(
  hasFailed: () => boolean,
  reload: () => void,
  isLoading: () => boolean = no,
  isLoaded: () => boolean = no,
): void {
  const state = () => ({ loaded: isLoaded() && !hasFailed(), loading: isLoading(), error: hasFailed() });
  keepCurrent(state, reload, { isNew: true });
}
