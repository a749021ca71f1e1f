/*
 * Shows one employee of a manager's staff: links to reach them, their last clock and their coming
 * shifts. The last two work alike: once the element is seen, they dispatch a load for the
 * employee's name, and the result comes back through a store map keyed by that name. The entry
 * found there decides between the data, an error, a text for "nothing found" and a skeleton.
 * Components for the same name therefore show the same entry.
 */
import { Component, ElementRef, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { callUrlOf } from '@tovira/ui/formats/phone-number';
import { whenSeen } from '@tovira/ui/layout/when-seen';
import { PtaCommonModule, PtaSharedModule } from '../pta';
import type { PtaStaffEmployee } from './pta-my-staff-api';
import * as Staff from './pta-my-staff.slice';

/** An employee with links to call, text and email them. A link without a number or address is inactive. */
@Component({
  selector: 'pta-my-staff-employee-contact',
  imports: [PlaSharedModule, PtaSharedModule],
  template: `
    <zuv-list-item>
      <pta-employee-avatar slot="left" size="s" [empName]="employee().name" />
      <p class="zuv-line-primary">{{ employee().fullname }}</p>
      @for (way of ways(); track way.icon) {
        <a
          slot="right"
          [attr.href]="way.href"
          [attr.aria-hidden]="!way.href"
          [attr.aria-label]="way.label | translate: { name: employee().fullname }">
          <zuv-icon [name]="way.icon" aria-hidden="true" />
        </a>
      }
    </zuv-list-item>
  `,
  styles: `
    :host {
      display: block;
    }

    a {
      display: grid;
      place-items: center;
      width: var(--zuv_sys_size_touch);
      height: var(--zuv_sys_size_touch);
      margin: 0;
    }

    a:not([href]) {
      opacity: 0.35;
    }
  `,
})
export class PtaMyStaffEmployeeContactComponent {
  readonly employee = input.required<PtaStaffEmployee>();

  /**
   * A way without a target keeps its place with a null `href`. Angular then leaves the attribute
   * out, which makes the link inactive and lets the `a:not([href])` style dim it.
   */
  protected readonly ways = computed(() => {
    const { workPhone, primaryEmail } = this.employee();
    // A text without a digit, such as "n/a", counts as no number. The message link is derived from
    // this one: "tel:5550100;ext=12" would become "sms:5550100". In the mail link, encoding keeps
    // characters such as "?" or "&" from being read as the start of mail headers, and the "@" is
    // then put back.
    const call = workPhone && /\d/.test(workPhone) ? callUrlOf(workPhone) : null;
    return [
      { icon: 'call', label: 'pta.my_staff.call', href: call },
      // A message can't be sent to an extension.
      { icon: 'chat', label: 'pta.my_staff.text', href: call && call.replace('tel:', 'sms:').replace(/;.*/, '') },
      {
        icon: 'email',
        label: 'pta.my_staff.email',
        href: primaryEmail ? `mailto:${encodeURIComponent(primaryEmail).replace('%40', '@')}` : null,
      },
    ];
  });
}

/** Each employee's details are two requests, and managers look at few of a long list. */
function loadWhenSeen(load: () => void): void {
  // `inject` and `takeUntilDestroyed` without an argument both need the injection context, so this
  // has to be called from a constructor or a field initializer.
  const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
  whenSeen(nativeElement).pipe(takeUntilDestroyed()).subscribe(load);
}

/**
 * The order of the branches matters. A known clock stays visible even if the entry also has an
 * error, and the error is tested before `loaded`, so that a failure isn't shown as "no punch
 * found".
 */
@Component({
  selector: 'pta-my-staff-employee-last-clock',
  imports: [PlaSharedModule, PtaCommonModule],
  template: `
    <pla-detail [label]="'pta.mob_last_clock' | translate">
      @if (state()?.value?.lastClock; as clock) {
        {{ clock.time | plaDate: 'EEE, MMM d, y' : 'UTC' }} {{ { date: clock.time, withMeridiem: true } | ptaTime
        }}<br />
        {{ clock.type.locName }}
      } @else if (state()?.error) {
        {{ 'mobile.core.error' | translate }}
      } @else if (state()?.loaded) {
        {{ 'mobile.time.noPunchFound' | translate }}
      } @else {
        <pla-skeleton-line loading />
        <pla-skeleton-line loading />
      }
    </pla-detail>
  `,
  styles: ':host { display: block; }',
})
export class PtaMyStaffEmployeeLastClockComponent {
  private readonly store = inject(Store);
  private readonly all = this.store.selectSignal(Staff.selectMyStaffLastClocks);

  readonly employeeName = input.required<string>();

  /**
   * Looks the entry up by the current name, so a changed input switches to another employee's
   * entry. It is undefined until the store has one, which the template shows as a skeleton.
   */
  protected readonly state = keepCurrent(
    computed(() => this.all()[this.employeeName()]),
    () => this.load(),
    { isNew: true, sharesFailures: true },
  );

  constructor() {
    // Wrapped in a function because `employeeName` is a required input: reading it while the
    // constructor runs would throw.
    loadWhenSeen(() => this.load());
  }

  private load(): void {
    this.store.dispatch(Staff.LoadMyStaffLastClock({ empName: this.employeeName() }));
  }
}

@Component({
  selector: 'pta-my-staff-employee-schedule',
  imports: [PlaSharedModule, PtaCommonModule],
  template: `
    <pla-detail [label]="'pta.mob_schedule' | translate">
      @for (shift of state()?.value; track $index) {
        <div>
          <span>{{ shift.workDate | plaDate: 'EEE, MMM d, y' : 'UTC' }}</span>
          <span>{{ shift | ptaTimeRange }}</span>
          <small>{{ filterLabel(shift.shiftLabel) }}</small>
        </div>
      } @empty {
        @if (state()?.error) {
          {{ 'mobile.core.error' | translate }}
        } @else if (state()?.loaded) {
          {{ 'pta.my_staff.no_shifts' | translate }}
        } @else {
          <!-- As tall as the usual three shifts, so that the links of the next employee don't move under the finger. -->
          <div><pla-skeleton-line loading /></div>
          <div><pla-skeleton-line loading /></div>
          <div><pla-skeleton-line loading /></div>
        }
      }
    </pla-detail>
  `,
  styles: `
    :host {
      display: block;
    }

    div {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
      column-gap: var(--zuv_ref_spacing_16);
      margin-block: var(--zuv_ref_spacing_04);
    }

    pla-skeleton-line {
      flex: 1;
    }

    small {
      flex-basis: 100%;
      color: var(--pla-quiet);
    }
  `,
})
export class PtaMyStaffEmployeeScheduleComponent {
  private readonly store = inject(Store);
  private readonly all = this.store.selectSignal(Staff.selectMyStaffSchedules);

  readonly employeeName = input.required<string>();

  /**
   * The same arrangement as for the last clock, but with its own map: one of the two details can
   * fail or be pending while the other is shown.
   */
  protected readonly state = keepCurrent(
    computed(() => this.all()[this.employeeName()]),
    () => this.load(),
    { isNew: true, sharesFailures: true },
  );

  constructor() {
    // Waits for this element by itself, so the schedule is not requested just because the last
    // clock has come into view.
    loadWhenSeen(() => this.load());
  }

  private load(): void {
    this.store.dispatch(Staff.LoadMyStaffSchedule({ empName: this.employeeName() }));
  }

  /**
   * The server's text "null", a real null, undefined and an empty text all give an empty label; a
   * label such as "Night" is returned unchanged.
   */
  protected filterLabel(label: string | null | undefined): string {
    return label && label !== 'null' ? label : '';
  }
}
