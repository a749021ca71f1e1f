/*
 * Shows a row of day buttons and reports what the user does with them. A tap writes the day's
 * index to the `focus` model, which a two-way binding passes to the parent. The arrows only emit:
 * the parent has to supply new `dates`, and also a new `focus` if the old index no longer fits.
 * Each day shows one letter of its name, or three on a tablet, while screen readers get the whole
 * name.
 */
import { Component, booleanAttribute, inject, input, model, output } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';
import { PlaSharedModule } from '@tovira/ui';
import { map, of, type Observable } from 'rxjs';

/** The days of a week between two arrows. The parent decides what the arrows and a tap on a day do. */
@Component({
  selector: 'vaq-week-strip',
  imports: [PlaSharedModule],
  template: `
    @let letters = (isTablet$ | async) ? 3 : 1;
    @let hasDays = !!(currentScheduleDays$() | async);
    <zuv-button
      emphasis="low"
      iconOnly
      [attr.aria-label]="'mobile.dateRange.previous' | translate"
      [disabled]="disablePreviousArrow()"
      (zuvMenuTrigger)="back()">
      <zuv-icon slot="icon-only" name="paginate-left" flipRtl />
    </zuv-button>
    @for (date of dates(); track $index) {
      @let name = days[date.getDay()] | translate;
      <button type="button" [attr.aria-pressed]="hasDays && $index === focus()" (click)="setNewFocus($index)">
        <small aria-hidden="true">{{ name.slice(0, letters) }}</small>
        <span class="pla-sr-only">{{ name }}</span>
        <span class="number">{{ date.getDate() }}</span>
      </button>
    }
    <zuv-button
      emphasis="low"
      iconOnly
      [attr.aria-label]="'mobile.dateRange.next' | translate"
      [disabled]="disableNextArrow()"
      (zuvMenuTrigger)="forward()">
      <zuv-icon slot="icon-only" name="paginate-right" flipRtl />
    </zuv-button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      box-sizing: border-box;
      /* The height of the days, which may come later. */
      min-height: 3.8rem;
      max-width: var(--pla-column);
      margin-inline: auto;
      padding: var(--zuv_ref_spacing_04);
    }

    button {
      position: relative;
      display: grid;
      flex: 1;
      justify-items: center;
      gap: var(--zuv_ref_spacing_02);
      min-width: 0;
      padding: var(--zuv_ref_spacing_02) 0;
      background: none;
      color: var(--ion-text-color);
      font: inherit;
    }

    small {
      color: var(--pla-quiet);
    }

    /* All seven days have to fit side by side, however large the phone's text is. */
    .number {
      width: min(2rem, 100%);
      border-radius: var(--zuv_ref_radius_full);
      font-size: min(1rem, 6vw);
      font-weight: 600;
      line-height: min(2rem, 9vw);
    }

    [aria-pressed='true'] .number {
      background: var(--ion-color-primary);
      color: var(--ion-color-primary-contrast);
    }
  `,
})
export class VaqWeekStripComponent {
  /** Days in the device's time zone. */
  readonly dates = input<readonly Date[]>([]);
  /** The index of the focused day. */
  readonly focus = model(0);
  /** The focused day is only highlighted while this emits a truthy value. */
  readonly currentScheduleDays$ = input<Observable<unknown>>(of(true));
  /**
   * With `booleanAttribute`, the bare attribute in a template counts as true.
   */
  readonly disablePreviousArrow = input(false, { transform: booleanAttribute });
  readonly disableNextArrow = input(false, { transform: booleanAttribute });
  /**
   * Carries no value, and neither the dates nor the focus have changed when it fires.
   */
  readonly moveBack = output();
  readonly moveForward = output();

  /**
   * Until the first details arrive, the `async` pipe gives null and the template uses one letter.
   */
  protected readonly isTablet$ = inject(DeviceDetailsService).deviceDetails.pipe(map(({ isTablet }) => isTablet));
  /**
   * The order must match `Date.getDay()`, where Sunday is 0 and Wednesday is 3, because the
   * template uses that number as the index.
   */
  protected readonly days = [
    'vaq.sched.domain.weekday.sunday',
    'vaq.sched.domain.weekday.monday',
    'vaq.sched.domain.weekday.tuesday',
    'vaq.sched.domain.weekday.wednesday',
    'vaq.sched.domain.weekday.thursday',
    'vaq.sched.domain.weekday.friday',
    'vaq.sched.domain.weekday.saturday',
  ];

  /**
   * Checks the input again, so that nothing is emitted while the arrow is disabled, however the
   * call came about.
   */
  back(): void {
    if (!this.disablePreviousArrow()) this.moveBack.emit();
  }

  forward(): void {
    if (!this.disableNextArrow()) this.moveForward.emit();
  }

  /**
   * Takes the position in `dates`, not the day of the month, and doesn't check its range. Tapping
   * the day that already has the focus emits nothing, because a model only reports a changed
   * value.
   */
  setNewFocus(index: number): void {
    this.focus.set(index);
  }
}
