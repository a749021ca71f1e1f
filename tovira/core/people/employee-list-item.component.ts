/*
 * Shows an employee as a list row with picture, name and job title, and optionally the termination
 * date and a chat button. The parent passes the record and display options in and gets chat
 * requests back through an output. A tap on the row goes to `ProfileAccessHelper`, which also
 * tells whether the row should look tappable. Both paths need the user's own id, which may arrive
 * after the row is shown.
 */
import { Component, DestroyRef, computed, inject, input, output } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon, ZuvListItem } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { combineLatest, filter, of, switchMap, take } from 'rxjs';
import { PlaDatePipe } from '../../ui/formats/date.pipe';
import { PersonAvatarComponent } from '../../ui/person-avatar/person-avatar.component';
import { HighlightPipe } from '../../ui/highlight/highlight.pipe';
import type { EmployeeRecord } from './employee-records';
import { MyselfDataService } from './myself-data.service';
import { EmploymentStatusCode } from './people-constants';
import { ProfileAccessHelper } from './profile-navigation';

/** One employee in a list. A tap opens their hub, if the user may see it. */
@Component({
  selector: 'pla-employee-list-item',
  host: { '[attr.role]': "displayChatIcon() ? 'listitem' : null" },
  imports: [PlaDatePipe, HighlightPipe, PersonAvatarComponent, TranslatePipe, ZuvButton, ZuvIcon, ZuvListItem],
  template: `
    @let person = employee();
    <zuv-list-item
      [hasDivider]="lines() !== 'none'"
      [attr.tabindex]="isTappable() ? null : -1"
      (zuvListItemClicked)="goto(person)">
      <pla-person-avatar slot="left" aria-hidden="true" [employee]="person" />
      <p class="zuv-line-primary" [innerHTML]="person.fullName | plaHighlight: highlight() : true"></p>
      <p class="zuv-line-tertiary">{{ person.jobTitle }}</p>
      @if (displayTerminated()) {
        <p class="zuv-line-tertiary terminated">
          {{ 'pellora.Terminated' | translate }} {{ person.terminationInfo?.terminationDate | plaDate: 'longDate' }}
        </p>
      }
      @if (isTappable()) {
        <zuv-icon slot="right" name="menu-caret-right" flipRtl />
      }
    </zuv-list-item>
    @if (displayChatIcon()) {
      <zuv-button
        iconOnly
        emphasis="low"
        [attr.aria-label]="'mobile.search.chatWith' | translate: { name: person.fullName }"
        (zuvMenuTrigger)="chatEmployee($event, person)">
        <zuv-icon slot="icon-only" name="chat" />
      </zuv-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    zuv-list-item {
      flex: 1;
      min-width: 0;
    }
    zuv-button {
      margin-inline-end: var(--zuv_ref_spacing_08);
    }
    .terminated {
      color: var(--ion-color-danger);
    }
  `,
})
export class EmployeeListItemComponent {
  private readonly profileAccessHelper = inject(ProfileAccessHelper);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * May have no id to give at first: `isTappable` assumes true until then, and `goto` waits.
   */
  private readonly myEeid$ = inject(MyselfDataService).getMyDefaultId();

  readonly employee = input.required<EmployeeRecord>();
  /**
   * Places the chat button beside the row and gives the host the role `listitem`, as it then holds
   * two controls.
   */
  readonly displayChatIcon = input(false);
  /**
   * Has an effect only for employees whose status is terminated.
   */
  readonly showTerminated = input(false);
  /** The search text, to be highlighted. */
  readonly highlight = input<string | null>(null);
  /**
   * Only "none" makes a difference here: "inset" and "full" both switch the same divider on.
   */
  readonly lines = input<'none' | 'inset' | 'full'>('none');
  readonly chatWithEmployee = output<EmployeeRecord>();

  /** Also while the user's own id isn't known yet: a tap waits for it. */
  protected readonly isTappable = toSignal(
    combineLatest([this.myEeid$, toObservable(this.employee)]).pipe(
      switchMap(([myId, { id }]) => (myId ? this.profileAccessHelper.mayOpenProfile(myId, id) : of(true))),
    ),
    { initialValue: true },
  );
  protected readonly displayTerminated = computed(
    () => this.showTerminated() && this.employee().employmentStatus === EmploymentStatusCode.TERMINATED,
  );

  /**
   * `isTappable` governs just the caret and the tab order, so a click gets here in any case and
   * the helper has to decide. `take(1)` makes one tap navigate at most once, even if the id
   * changes later. A tap still waiting for the id is dropped when the row is destroyed.
   */
  goto({ id }: EmployeeRecord): void {
    this.myEeid$
      .pipe(filter(Boolean), take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(myId => this.profileAccessHelper.navigateToProfileIfPermitted(myId, id));
  }

  chatEmployee(event: Event, employee: EmployeeRecord): void {
    // Elements around the row may listen for the same event; a tap on the button must not count as
    // a tap on them.
    event.stopPropagation();
    this.chatWithEmployee.emit(employee);
  }
}
