/*
 * Shows the latest punches as a list and opens the detail of the one that is tapped. The list
 * component takes the punches from the store, cuts them to an optional limit and hands each to a
 * row component. The row works out its day and time from the punch alone and reads only the time
 * pattern from the store. Loading and errors are left to the infinite list, whose reload event
 * requests the punches again.
 */
import { Component, computed, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule, daysBetween, wallTimeOf, withoutOffset } from '@tovira/ui';
import type { PtmRecentActivity } from './ptm-time-clock-api';
import { PtmTimeClockPipesModule } from './ptm-time-clock.pipes';
import { LoadPtmRecentActivity, selectPtmRecentActivityState, selectPtmSetupSummary } from './ptm-time-clock.slice';

/**
 * Also used by the punch panel, so the shift and the punches have the same format when the setup
 * names none.
 */
export const DEFAULT_TIME_PATTERN = 'h:mm tt';

/** The lines of one punch, inside a row. */
@Component({
  selector: 'ptm-time-clock-recent-activity-list-item',
  imports: [PlaSharedModule, PtmTimeClockPipesModule],
  template: `
    @let friendly = wholeDaysAgo() | ptmTimeClockFriendlyDate;
    <div>
      <p class="zuv-line-primary">
        {{ (punch().isTransfer ? 'mobile.time.transfer' : (punch().direction | ptmTimeClockDirection)) | translate }}
      </p>
      <p class="zuv-line-tertiary">
        {{ typeof friendly === 'string' ? (friendly | translate) : (time() | plaDate: 'materialDate') }}
      </p>
    </div>
    <span class="pla-number">{{ time() | plaTime: null : (pattern() | ptmTimeClockTimeFormat) }}</span>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      column-gap: var(--zuv_ref_spacing_16);
    }

    p {
      margin: 0;
    }

    p + p {
      color: var(--pla-quiet);
      font-size: 0.875rem;
      line-height: 1.35;
    }
  `,
})
export class PtmTimeClockRecentActivityListItemComponent {
  private readonly setup = inject(Store).selectSignal(selectPtmSetupSummary);

  readonly punch = input.required<PtmRecentActivity>();

  /**
   * The time as read on a clock at the place of work; with the offset, it would be shown in the
   * time zone of the device.
   */
  protected readonly time = computed(() => withoutOffset(this.punch().punchTime));
  /**
   * The pipe counts periods of 24 hours, but "yesterday" is a calendar day at the place of work, which may have 23 or 25.
   * So the pipe gets a time that is exactly 24 hours ago for each day since the punch.
   */
  protected readonly wholeDaysAgo = computed(() => {
    // Finds an offset such as "+05:30" or "-0500" at the end. A time that ends in "Z" has none,
    // and the empty array then leaves `offset` undefined.
    const [offset] = /[+-]\d\d:?\d\d$/.exec(this.punch().punchTime) ?? [];
    // A punch at 23:50, seen at 00:10, is one calendar day old: the result is 24 hours ago, not 20
    // minutes. The current time is no signal, so this is computed again only when the row gets
    // another punch.
    return Date.now() - daysBetween(this.time(), wallTimeOf(new Date(), offset)!) * 24 * 60 * 60 * 1000;
  });
  /**
   * An empty pattern counts as missing too, hence no `??`.
   */
  protected readonly pattern = computed(() => this.setup()?.timePattern || DEFAULT_TIME_PATTERN);
}

/** The latest punches; each opens its detail. */
@Component({
  selector: 'ptm-time-clock-recent-activity',
  imports: [PlaSharedModule, PtmTimeClockRecentActivityListItemComponent],
  template: `
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.time.noPunchFound"
      lblErrorToken="mobile.punches.error.message"
      [items]="punches()"
      [state]="state()"
      (reload)="reload()">
      @for (punch of punches(); track $index) {
        <zuv-list-item (zuvListItemClicked)="open(punch)">
          <ptm-time-clock-recent-activity-list-item [punch]="punch" />
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class PtmTimeClockRecentActivityComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  readonly limit = input<number>();

  protected readonly state = this.store.selectSignal(selectPtmRecentActivityState);
  /**
   * Without a limit, `slice` gets undefined as its end and keeps the whole list.
   */
  protected readonly punches = computed(() => this.state().value.slice(0, this.limit()));

  protected reload(): void {
    this.store.dispatch(LoadPtmRecentActivity());
  }

  protected open({ id }: PtmRecentActivity): void {
    this.navigation.forward('TimeClockPunchDetailPage', { params: { id: String(id) } });
  }
}
