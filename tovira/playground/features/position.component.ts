/*
 * Shows the latitude and longitude held in the store; it reads them only, and starting the
 * location watch is left to the page around it.
 */
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectCoordinates } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';

@Component({
  selector: 'pla-position',
  imports: [PlaSharedModule],
  template: `
    <div class="pla-surface pla-divided">
      <pla-detail inline label="Latitude">{{ position().latitude }}</pla-detail>
      <pla-detail inline label="Longitude">{{ position().longitude }}</pla-detail>
    </div>
  `,
})
export class PositionComponent {
  /**
   * A signal, so the template follows the store without an async pipe. The template reads latitude
   * and longitude straight from it, so selectCoordinates must yield an object, not null.
   */
  protected readonly position = inject(Store).selectSignal(selectCoordinates);
}
