/*
 * Shows the time clock page of pta: the current time with a button to clock in or out, and below
 * it the recent clocks. The page component starts the loads and passes reloads on, while the
 * header reads the clock's state from the store and dispatches the punch. Results come back
 * through the same store, so the button, the spinner and the list change without direct calls
 * between the components. While the location is required, the page withholds the button and the
 * transfers and asks for the location instead.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Store } from '@ngrx/store';
import { DecisionsDirective, PlaSharedModule } from '@tovira/ui';
import { RequireLocationComponent, watchLocation } from '../../geolocation';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { PageLoads, loadWithPage } from '../../pages/page-loads';
import {
  LoadPtaTransactionTypes,
  PtaCommonModule,
  PtaFormName,
  PtaSharedModule,
  PtaTimeClockPageEntered,
  lblClockedIn,
  lblClockedOut,
  selectPtaFailedForms,
  selectPtaUserLocale,
} from '../../pta';
import { injectCurrentTime } from '../current-time';
import { PtaTimeClockTitleComponent } from './pta-time-clock-title.component';
import { LoadPtaClockTransactions, PtaClock, selectPtaClock, selectPtaClockActivity } from './pta-time-clock.slice';

/**
 * The date and the clock use the time zone of the clock state, not the device's, unless the status
 * had none. The order of the branches matters: a failure is shown first, even when the button is
 * switched off, and an empty status shows the spinner, so nobody can punch before it is known
 * whether they are clocked in.
 */
@Component({
  selector: 'pta-time-clock-display-header',
  imports: [CheckingChangeComponent, DecisionsDirective, PlaSharedModule, PtaCommonModule],
  template: `
    @let zone = clock().timeZone;
    <pla-figure [caption]="now() | plaDate: 'EEEE, MMMM d, y' : zone">
      @if (locale(); as locale) {
        <pla-clock [time]="now()" [timeZone]="zone" [pattern]="locale.time12h ? 'h:mm a' : 'H:mm'" />
      } @else {
        &nbsp;
      }
    </pla-figure>
    @if (hasFailed()) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="reload.emit()">{{
          'mobile.core.error' | translate
        }}</pla-list-placeholder>
      </div>
    } @else if (showClockButton()) {
      @if (!clock().status) {
        <pla-list-spinner />
      } @else {
        <div *ptaIf="permission" class="pla-buttons" [plaDecisions]="1000">
          <zuv-button
            expand
            isDark
            size="large"
            data-automation="punch"
            [disabled]="isBusy()"
            [attr.aria-busy]="isBusy()"
            (zuvMenuTrigger)="punch()"
            >{{ label() | translate }}</zuv-button
          >
        </div>
        @if (clock().sendingClock) {
          <pla-checking-change />
        }
      }
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 3.5rem;

      display: block;
    }
  `,
})
export class PtaTimeClockDisplayHeaderComponent {
  private readonly store = inject(Store);

  /**
   * If false, the header shows the time and possible failures, but neither the button nor the
   * spinner.
   */
  readonly showClockButton = input(true);
  /**
   * The header doesn't load anything itself. The page has to bind this to its own reload, or the
   * retry button would do nothing.
   */
  readonly reload = output();

  protected readonly now = injectCurrentTime();
  /**
   * Until the locale is loaded, the template holds the place with a blank, since it can't tell
   * whether to use 12 or 24 hours.
   */
  protected readonly locale = this.store.selectSignal(selectPtaUserLocale);
  protected readonly clock = this.store.selectSignal(selectPtaClock);
  private readonly failedForms = this.store.selectSignal(selectPtaFailedForms);
  /** Without the current status or the permissions there is no button, so the page has to say why. */
  protected readonly hasFailed = computed(
    () => !!this.clock().statusError || this.failedForms().includes(PtaFormName.HOME_CLOCKS),
  );
  /**
   * The form, the permission and the right that `ptaIf` checks before it shows the button.
   */
  protected readonly permission = [PtaFormName.HOME_CLOCKS, 'ACTION_CLOCKSTATUS_ALLOW_CLOCKONOFF', 'IS_ACT'];
  /**
   * A reload of the status blocks the button as well. The type of the next punch follows from the
   * status, so a tap on an outdated one could send the wrong type.
   */
  protected readonly isBusy = computed(() => this.clock().sendingClock || this.clock().loadingStatus);
  /**
   * Has to follow the same rule as `clock$` in the effects, which sends OFF for the status 'ON'
   * and ON for anything else. Otherwise the button would announce something different from what is
   * sent.
   */
  protected readonly label = computed(() => (this.clock().status === 'ON' ? lblClockedOut : lblClockedIn));

  /**
   * Leaves out the forced type, so the effect picks it from the status at that moment.
   */
  protected punch(): void {
    this.store.dispatch(PtaClock());
  }
}

/** What the time clock page shows to users of pta. */
@Component({
  selector: 'pta-time-clock',
  host: { class: 'ion-page' },
  imports: [
    PlaSharedModule,
    PtaCommonModule,
    PtaSharedModule,
    PtaTimeClockDisplayHeaderComponent,
    PtaTimeClockTitleComponent,
    RequireLocationComponent,
  ],
  template: `
    <pta-error-detection>
      <ion-header><pta-time-clock-title [disableTransfer]="isLocationRequired()" /></ion-header>
      <ion-content>
        <pla-hub (doRefresh)="loads.refresh($event)">
          <pla-hub-primary>
            <pta-time-clock-display-header [showClockButton]="!isLocationRequired()" (reload)="loads.reload()" />
            @if (isLocationRequired()) {
              <pla-require-location />
            }
          </pla-hub-primary>
          <pla-hub-secondary>
            @let state = activity();
            <pla-section-heading [label]="'mobile.time.recentActivity' | translate" />
            <pla-infinite-list
              messageWrapInCard
              lines="full"
              lblEmptyToken="mobile.time.noPunchFound"
              lblErrorToken="mobile.punches.error.message"
              [items]="state.allClockTransactions"
              [state]="state"
              (reload)="loads.reload()">
              @for (clock of state.allClockTransactions; track $index) {
                <zuv-list-item tabindex="-1">
                  <p class="zuv-line-primary">
                    {{ clock.time | plaDate: 'materialDate' : 'UTC' }},
                    {{ { date: clock.time, withMeridiem: true } | ptaTime }}
                  </p>
                  <p class="zuv-line-tertiary">{{ clock.label | translate }}</p>
                </zuv-list-item>
              }
            </pla-infinite-list>
          </pla-hub-secondary>
        </pla-hub>
      </ion-content>
    </pta-error-detection>
  `,
})
export class PtaTimeClockComponent {
  private readonly store = inject(Store);
  /**
   * Read by `isLocationRequired` below, so it has to be declared before it.
   */
  private readonly clock = this.store.selectSignal(selectPtaClock);

  protected readonly loads = inject(PageLoads);
  protected readonly activity = this.store.selectSignal(selectPtaClockActivity);
  /**
   * The function is passed instead of its value because the status arrives later: until then
   * `isLocationEnforced` is undefined, which counts as not enforced.
   */
  protected readonly isLocationRequired = watchLocation(() => !!this.clock().isLocationEnforced);

  constructor() {
    loadWithPage(
      () => {
        // The types are needed before a clock can be sent, as the request contains the type's
        // record. The last action loads the status as well as the processed and pending clocks, so
        // the button depends on it too.
        this.store.dispatch(PtaTimeClockPageEntered());
        this.store.dispatch(LoadPtaTransactionTypes());
        this.store.dispatch(LoadPtaClockTransactions());
      },
      computed(() => this.activity().loading),
    );
  }
}
