/*
 * Renders the head of the vaq clock: the current time, a status line derived from the last punch,
 * and the punch buttons from the server's configuration. It reads its data from the store, while
 * the list of recent activity dispatches the loads. A tap either sends a punch through
 * `injectPunching` or opens the transfer form. The buttons are disabled while a punch is being
 * sent, while no persona is known and while the configuration isn't current.
 */
import { Component, computed, inject, input } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { DecisionsDirective, FormOpener, PlaSharedModule } from '@tovira/ui';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { PageLoads } from '../../pages/page-loads';
import { getCurrentTaPersona, selectVaqOwnTimeError } from '../../vaq/personas/vaq-personas.slice';
import { injectCurrentTime } from '../current-time';
import { injectPunching } from './vaq-punching';
import type { VaqPunchButton } from './vaq-time-clock-api';
import { VaqTimeClockPipesModule } from './vaq-time-clock.pipes';
import { getVaqSortedFilteredPunches, selectVaqTimeClockState } from './vaq-time-clock.slice';

/** By the type of the last punch. After any other type the employee is working. */
const STATUS_KEYS: Partial<Record<VaqPunchButton['code'], string>> = {
  CHECK_OUT: 'vaq.ta.page.employee.punchClock.status.out',
  CALL_BACK_OUT: 'vaq.ta.page.employee.punchClock.status.out',
  MEAL_START: 'vaq.ta.page.employee.punchClock.status.meal',
  BREAK_START: 'vaq.ta.page.employee.punchClock.status.break',
  PUNCH: 'vaq.ta.page.employee.punchClock.status.punched',
};
/**
 * In ms. Below this, the template formats the elapsed time itself; from here on, it formats whole
 * minutes.
 */
const DAY = 86_400_000;

/** Opens the form in which employees choose what their time is booked on. */
export function injectTransferForm() {
  // `inject` works only in an injection context, so the opener is fetched now, and the returned
  // function can be called later, on a tap. The form's code is imported only when it is opened.
  const forms = inject(FormOpener);
  return () =>
    forms.open(() =>
      import('./vaq-time-clock-transfer-form.component').then(file => file.VaqTimeClockTransferFormComponent),
    );
}

/** The time at the place of work, what the employee is doing, and the punch buttons. */
@Component({
  selector: 'vaq-time-clock-display-header',
  imports: [CheckingChangeComponent, DecisionsDirective, PlaSharedModule, VaqTimeClockPipesModule],
  template: `
    @if (hasError()) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="page.reload()">{{
          'mobile.common.error.somethingWentWrong' | translate
        }}</pla-list-placeholder>
      </div>
    } @else {
      <pla-figure [caption]="now() | plaDate: 'EEEE, MMM d' : zone()"
        ><pla-clock [time]="now()" [timeZone]="zone()"
      /></pla-figure>
      @if (status(); as status) {
        @let interval =
          status.elapsed < DAY ? (status.elapsed | vaqTimeClockDurationFormatter) : (status.minutes | plaDuration);
        <p class="pla-note">{{ status.key | translate: { interval } }}</p>
      }
      @if (!state().data.value) {
        <pla-list-spinner />
      } @else if (showClockButton()) {
        <div *plaRequiredFlags="['VAQ_MYSELF_MOBILE_CLOCK_EDIT']" class="pla-buttons" [plaDecisions]="1000">
          @for (button of buttons(); track button.code) {
            <zuv-button
              expand
              isDark
              size="large"
              [emphasis]="$first ? 'high' : 'mid'"
              [disabled]="!punching.mayPunch()"
              [attr.aria-busy]="!punching.mayPunch()"
              (zuvMenuTrigger)="button.code === 'TRANSFER' ? openTransfer() : punching.performPunch(button)"
              >{{ button.nameKey | translate }}</zuv-button
            >
          } @empty {
            <p class="pla-note">{{ 'mobile.ptm.devicePunchNotAllowed.error.message' | translate }}</p>
          }
        </div>
        @if (state().sending) {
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
    .pla-note {
      margin-block: 0;
      font-variant-numeric: tabular-nums;
    }
    .pla-buttons {
      flex-wrap: wrap;
    }
  `,
})
export class VaqTimeClockDisplayHeaderComponent {
  private readonly store = inject(Store);
  private readonly contextError = this.store.selectSignal(selectVaqOwnTimeError);
  private readonly punches = this.store.selectSignal(getVaqSortedFilteredPunches);

  /**
   * If false, the buttons and the note about a punch being sent are left out, but the time and the
   * status stay.
   */
  readonly showClockButton = input(true);

  protected readonly page = inject(PageLoads);
  protected readonly punching = injectPunching();
  protected readonly openTransfer = injectTransferForm();
  protected readonly now = injectCurrentTime(1000);
  protected readonly persona = this.store.selectSignal(getCurrentTaPersona);
  /** The time zone that the list of punches uses, too. */
  protected readonly zone = computed(() => this.persona()?.timeZone ?? this.punches().at(0)?.timeZone ?? undefined);
  protected readonly state = this.store.selectSignal(selectVaqTimeClockState);
  private readonly data = keepCurrent(
    computed(() => this.state().data),
    () => this.page.reload(),
  );
  /**
   * An error replaces the header only if there is nothing better to show: loaded data outweighs
   * its own error, and a known persona outweighs the context error.
   */
  protected readonly hasError = computed(
    () => (this.data().error && !this.data().loaded) || (this.contextError() && !this.persona()),
  );
  protected readonly buttons = computed(() => this.state().data.value?.timeClockConfigGroup?.punchButtons);

  /**
   * A template can read members of its class, but not constants of the module.
   */
  protected readonly DAY = DAY;
  /** After a day, only for employees who may have forgotten to clock out: one tap would book all these hours. */
  protected readonly status = computed(() => {
    // The first match counts as the last punch, so the newest must be at the start of the list.
    const punches = this.punches();
    // After a transfer, employees are still clocked in.
    const last = punches.find(({ type }) => type !== 'TRANSFER') ?? punches.at(0);
    if (!last) return null;
    // A time edited by hand replaces the recorded one. The minimum of 1 ms is for a punch stamped
    // ahead of this device's clock, which would otherwise give a negative duration.
    const elapsed = Math.max(1, this.now().getTime() - Date.parse(last.timestampUser ?? last.timestamp));
    const key = STATUS_KEYS[last.type];
    const mayClockOut = this.buttons()?.some(({ code }) => code === 'CHECK_OUT');
    // For example, a CHECK_IN 26 hours ago has no key of its own, so with a CHECK_OUT button it
    // gives the status "in" with 1560 minutes. A CHECK_OUT 26 hours ago has a key, so it gives
    // null and the line disappears.
    return elapsed < DAY || (!key && mayClockOut)
      ? { key: key ?? 'vaq.ta.page.employee.punchClock.status.in', elapsed, minutes: Math.floor(elapsed / 60_000) }
      : null;
  });
}
