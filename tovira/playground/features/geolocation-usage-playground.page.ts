/*
 * Lets a user try the permission prompt and the position display for the feature held in the
 * store. The buttons appear once a feature is set; a signal then switches watching on and off, and
 * the template shows either the location notice or the position.
 */
import { Component, inject, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { PresentSoftPermissionAsk, RequireLocationComponent, selectForFeatureToken, watchLocation } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';
import { SampleFrameComponent } from '../samples';
import { PositionComponent } from './position.component';

@Component({
  selector: 'pla-geolocation-usage-page',
  imports: [PlaSharedModule, PositionComponent, RequireLocationComponent, SampleFrameComponent],
  host: { class: 'no-auth-page' },
  template: `
    <pla-sample-frame pageTitle="Geolocation Usage">
      @if (feature(); as forFeatureToken) {
        <div class="pla-surface">
          <pla-detail label="The position is asked for">{{ forFeatureToken | translate }}</pla-detail>
        </div>
        <div class="pla-buttons">
          <zuv-button emphasis="mid" (zuvMenuTrigger)="ask(forFeatureToken)">Ask for the permission</zuv-button>
          <zuv-button (zuvMenuTrigger)="isWatching.set(!isWatching())">
            {{ isWatching() ? 'Stop watching' : 'Watch the position' }}
          </zuv-button>
        </div>
      }
      @if (isMissing()) {
        <pla-require-location />
      } @else if (isWatching()) {
        <pla-position />
      }
    </pla-sample-frame>
  `,
})
export class GeolocationUsagePlaygroundPage {
  private readonly store = inject(Store);

  protected readonly feature = this.store.selectSignal(selectForFeatureToken);
  protected readonly isWatching = signal(false);
  /**
   * Takes the signal itself, not its value, so isWatching must be declared above. When the
   * location is missing, the notice takes precedence over the position.
   */
  protected readonly isMissing = watchLocation(this.isWatching);

  /**
   * The template passes the token it has already checked, so no empty feature is dispatched.
   */
  protected ask(forFeatureToken: string): void {
    this.store.dispatch(PresentSoftPermissionAsk({ forFeatureToken }));
  }
}
