/*
 * Shows a person with an avatar, a label and, if wanted, a progress bar, and leads to that
 * person's goal. A tap goes into a subject, whose pipeline turns the assignee's eeid into the full
 * employee id that the detail page is opened with. The id comes from the team data or, failing
 * that, is built from the eeid and the user's own company. The goal id plays no part in the lookup
 * and is read at the moment of navigation.
 */
import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { TeamDataService, makeUniqueId, selectMyCoid } from '@tovira/core/people';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { Subject, exhaustMap, filter, map, take } from 'rxjs';
import { getCreatedByName, type Assignee } from '../talent-api';

/** One assignee of a team goal; a tap opens that person's goal. */
@Component({
  selector: 'pla-list-item-progress-bar',
  imports: [PlaSharedModule],
  template: `
    @let person = assignee();
    @let percent = value() ?? 0;
    <zuv-list-item
      [attr.tabindex]="isTappable() ? null : -1"
      (zuvListItemClicked)="isTappable() && person && tapped$.next(person)">
      <pla-person-avatar
        slot="left"
        aria-hidden="true"
        [employeeId]="person?.eeid"
        [initials]="person && getCreatedByName(person) | plaInitials" />
      <p class="zuv-line-primary">{{ label() }}</p>
      @if (showProgress()) {
        <pla-progress-bar aria-hidden="true" [percentComplete]="percent" />
      }
      <span slot="right" class="pla-number percent" [class.red-heading]="percent === 0">{{
        showProgress() ? (percent / 100 | plaNumber: '1.0-2' : { style: 'percent' }) : ''
      }}</span>
      @if (isTappable()) {
        <zuv-icon slot="right" name="menu-caret-right" flipRtl />
      }
    </zuv-list-item>
  `,
  styleUrl: './goal-rows.css',
  styles: '.percent { min-width: 2.75rem; text-align: end; }',
})
export class ListItemProgressBarComponent {
  private readonly team = inject(TeamDataService);
  private readonly nav = inject(NavigationDataService);
  private readonly myCoid = inject(Store).selectSignal(selectMyCoid);

  readonly label = input('');
  /**
   * Null and undefined are drawn as 0, so a person without recorded progress looks the same as one
   * at 0 %.
   */
  readonly value = input<number | null | undefined>(0);
  readonly showProgress = input(true);
  readonly canSeeAssigneeDetail = input(true);
  readonly assignee = input<Assignee>();
  readonly goalId = input<string>();

  protected readonly getCreatedByName = getCreatedByName;
  /**
   * Without an assignee or the right to see details, the row loses its caret, gets a tabindex of
   * -1 and ignores taps.
   */
  protected readonly isTappable = computed(() => !!this.assignee() && this.canSeeAssigneeDetail());
  protected readonly tapped$ = new Subject<Assignee>();

  constructor() {
    // While a lookup is running, exhaustMap drops further taps, so a double tap opens one page.
    // The filter holds back an empty id, so nothing opens until there is a usable one, and take(1)
    // then ends the lookup, which lets the next tap through.
    this.tapped$
      .pipe(
        exhaustMap(({ eeid }) =>
          this.team.findTeamMember(eeid).pipe(
            // An assignee may report to somebody else. They are taken to be in the user's own company.
            map(id => {
              // Read when the lookup answers, so it is the company that the store holds by then.
              const coid = this.myCoid();
              return id || (coid && makeUniqueId(eeid, coid));
            }),
            filter(Boolean),
            take(1),
          ),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(employeeId =>
        this.nav.forward('EmployeeGoalDetailPage', { params: { employeeId, goalId: this.goalId() } }),
      );
  }
}
