import { keepCurrent } from '@frame/state/shown-data';

/**
 * Loads a page's data again by itself: after a failure, which the page's own banner tells, and after a change whose
 * response was lost.
 */
export function reloadWhenOutdated(hasFailed: () => boolean, reload: () => void, isLoading = () => false): void {
  keepCurrent(() => ({ loaded: false, loading: isLoading(), error: hasFailed() }), reload, { isNew: true });
}
