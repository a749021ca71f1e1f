/*
 * Displays the current time product as a row that asks for the product selector when clicked.
 * Whether the row appears depends on the time-off service, and its label is recomputed from the
 * selected product and the enabled flags. A click just dispatches an action; a new selection
 * reaches the label through the service's signals.
 */
import { Component, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { OpenTimeProductSelector } from '../../store/shared.slice';
import { TimeOffService, timeProductLabel } from '../time-off.service';

/** Shows which product the hub is about and lets users of several products switch. */
@Component({
  selector: 'pla-time-product-header',
  imports: [PlaSharedModule],
  template: `
    @if (showTimeProductHeader$ | async) {
      <zuv-list-item data-automation="time-product-header" (zuvListItemClicked)="showTimeProductSelector()">
        @if (label()) {
          <p class="zuv-line-primary">{{ label() | translate }}</p>
        }
        <span class="pla-sr-only">{{ 'mobile.time.timeoff.switchProduct' | translate }}</span>
        <zuv-icon slot="right" name="expand-more" />
      </zuv-list-item>
    }
  `,
  styles: ':host { display: block; background: var(--zuv_sys_color_surface_light); }',
})
export class TimeProductHeaderComponent {
  private readonly store = inject(Store);
  private readonly timeOff = inject(TimeOffService);

  protected readonly showTimeProductHeader$ = this.timeOff.hasMultipleTimeProducts();
  /**
   * Without a label, the template leaves out the text line but keeps the icon and the screen
   * reader text.
   */
  protected readonly label = computed(() => timeProductLabel(this.timeOff.product(), this.timeOff.enabledFlags()));

  protected showTimeProductSelector(): void {
    this.store.dispatch(OpenTimeProductSelector());
  }
}
