import { computed, effect, inject, type Signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { PageLoads } from '../pages/page-loads';
import { selectShouldShowLocationRequired } from './geolocation.slice';
import { GeolocationService } from './geolocation.service';

/**
 * For a component's fields: keeps `selectCoordinates` up to date while `isWanted` and the page is in view.
 * The signal is true while the position is wanted and missing.
 */
export function watchLocation(isWanted: () => boolean = () => true): Signal<boolean> {
  const { watch$ } = inject(GeolocationService);
  const page = inject(PageLoads, { optional: true });
  const isMissing = inject(Store).selectSignal(selectShouldShowLocationRequired);
  const isWatching = computed(() => isWanted() && (page?.inView() ?? true));
  effect(onCleanup => {
    if (!isWatching()) return;
    const watch = watch$.subscribe();
    onCleanup(() => watch.unsubscribe());
  });
  return computed(() => isWanted() && isMissing());
}
