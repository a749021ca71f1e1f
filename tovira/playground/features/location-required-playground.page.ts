/*
 * Shows either a request for the location or the position itself, depending on what the store
 * says. The constructor calls watchLocation, the selector reports whether the request is due, and
 * the template switches between the two views as locationRequired$ changes.
 */
import { AsyncPipe } from '@angular/common';
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { RequireLocationComponent, selectShouldShowLocationRequired, watchLocation } from '@tovira/time';
import { combineLatest, map, of } from 'rxjs';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';
import { PositionComponent } from './position.component';

/** Stands for a feature that always needs the position. */
@Component({
  selector: 'pla-location-required-page',
  imports: [AsyncPipe, PositionComponent, RequireLocationComponent, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Location Required">
      @if (locationRequired$ | async) {
        <pla-require-location forFeature="Playground" />
      } @else {
        <pla-position />
      }
    </pla-sample-frame>
  `,
})
export class LocationRequiredPlaygroundPage {
  /**
   * Constantly true here, so the outcome follows the store alone. With of(false) the request would
   * never show.
   */
  readonly isLocationRequiredByFeature$ = of(true);
  readonly shouldShowLocationRequired$ = inject(Store).select(selectShouldShowLocationRequired);
  /**
   * combineLatest emits once both sources have a value, then again on each change: true and true
   * show the request, true and false the position. Until the first value the async pipe yields
   * null, which also picks the position.
   */
  readonly locationRequired$ = combineLatest([
    this.isLocationRequiredByFeature$,
    this.shouldShowLocationRequired$,
  ]).pipe(map(([isRequired, shouldShow]) => isRequired && shouldShow));

  constructor() {
    // Called in the constructor, where an injection context is available.
    watchLocation();
  }
}
