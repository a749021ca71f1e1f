/*
 * Shows timesheet issues and opens the form that resolves them. The modal takes the issues by day
 * from the store, applies the chosen filter and gives the list component one group per day. A
 * click on a resolvable issue travels back up as an event, and the modal passes it to the helper
 * from `injectIssueResolution`. That helper decides both whether an issue looks clickable and
 * whether the form opens, so the two can't disagree on the rule.
 */
import { Component, Input, computed, inject, input, output } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import {
  vaqApiLoadIssueTypes,
  vaqSetIssueFilter,
  VaqTimeHelperService,
  vaqNameOf,
  type VaqPersona,
  type VaqResolutionType,
  type VaqTimesheetIssue,
} from '@tovira/time/vaq';
import { FormOpener, PlaDatePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import type { FilterBarConfig } from '@tovira/ui/filter-bar';
import { SelectorMode } from '@tovira/ui/option-selector';
import { map } from 'rxjs';
import { injectEmployeeName } from '../core/employee-name';
import { VaqIssueIconComponent } from '../core/issue-icon.component';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';
import * as Select from '../core/vaq-timesheet.selectors';

type Issue = VaqTimesheetIssue;

/** Groups of issues. Shows its content if there are none. */
@Component({
  selector: 'vaq-timesheet-issue-list',
  imports: [PlaSharedModule, VaqIssueIconComponent, ZuvProgressCircular],
  template: `
    @let issueTypes = types().value;
    @if (!groups().flat().length) {
      <ng-content />
    } @else if (issueTypes) {
      @for (group of groups(); track $index) {
        <div class="pla-divided" role="list">
          @for (issue of group; track $index) {
            @let isResolvable = canResolve()(issue);
            <zuv-list-item
              [attr.tabindex]="isResolvable ? null : -1"
              (zuvListItemClicked)="isResolvable && issueClicked.emit(issue)">
              @if (personaName()) {
                <p class="zuv-line-primary">{{ personaName() }}</p>
              }
              <p [class]="personaName() ? 'zuv-line-secondary' : 'zuv-line-primary'">
                {{ vaqTimeHelperService.getIssueLabel(issue, issueTypes) }}
              </p>
              @for (line of vaqTimeHelperService.getIssueText(issue); track line.key) {
                <p class="zuv-line-tertiary">{{ line.value | translate }}</p>
              }
              @if (issue.duration) {
                <p class="zuv-line-tertiary">{{ getIssueDuration(issue) }}</p>
              }
              <vaq-issue-icon slot="right" [error]="issue.error" />
              @if (isResolvable) {
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              }
            </zuv-list-item>
          }
        </div>
      }
    } @else if (types().error) {
      <pla-list-placeholder showRetry (retry)="loadTypes()">{{ 'mobile.core.error' | translate }}</pla-list-placeholder>
    } @else {
      <zuv-progress-circular indeterminate size="small" [attr.aria-label]="'mobile.app.loading' | translate" />
    }
  `,
  styles:
    ':host { display: block; } zuv-progress-circular { display: block; width: fit-content; margin: var(--pla-gap) auto; }',
})
export class VaqTimesheetIssueListComponent {
  private readonly store = inject(Store);
  private readonly texts = inject(VaqEntryTextsService);
  protected readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  /**
   * The template looks at `value` before `error`, so types that are already there stay in use
   * after a failed reload. With neither, it shows the progress circle. All of this comes after the
   * check for issues: an empty list never waits for the types.
   */
  protected readonly types = this.store.selectSignal(Select.selectIssueTypesState);

  /**
   * The groups set where the dividers go. Empty groups don't count as issues: `[[], []]` flattens
   * to nothing, and the projected content is shown.
   */
  readonly groups = input.required<readonly (readonly Issue[])[]>();
  /** The name of the employee, if it should be shown. */
  readonly personaName = input<string>();
  /**
   * Called for each issue as the list renders. Where it returns false, the item leaves the tab
   * order, has no arrow and emits nothing when clicked.
   */
  readonly canResolve = input.required<(issue: Issue) => boolean>();
  readonly issueClicked = output<Issue>();

  /**
   * The template asks only for a duration that isn't zero or missing; the default is there for the
   * optional type.
   */
  protected getIssueDuration({ duration = 0 }: Issue): string {
    return this.texts.duration(duration);
  }

  protected loadTypes(): void {
    this.store.dispatch(vaqApiLoadIssueTypes());
  }
}

/** Whether the user can resolve an issue, and the form for it. Without `resolutionTypes`, they can resolve none. */
export function injectIssueResolution(resolutionTypes: () => VaqResolutionType[] | null | undefined) {
  // `inject` needs an injection context, so the function has to be called from a field initializer
  // or a constructor, as the modal below does.
  const forms = inject(FormOpener);
  const issueTypes = inject(Store).selectSignal(Select.selectIssueTypes);
  const days = inject(Store).selectSignal(Select.selectDays);
  // The form's code is fetched when it is first opened, which keeps it out of the code that shows
  // the list.
  const load = () => import('../forms/vaq-issue-resolution.component').then(file => file.VaqIssueResolutionComponent);
  // The issue's day must be in the loaded timesheet and be editable. An empty list of resolution
  // types still counts as given; null and undefined don't.
  const canResolve = ({ date }: Issue) => !!resolutionTypes() && !!days().find(day => day.date === date)?.canEdit;
  const resolve = (issue: Issue) => {
    // Checks again at the click, because a day may have stopped being editable, or have left the
    // store, since the list was drawn.
    if (!canResolve(issue)) return;
    // Falls back to empty lists, so the form can open before the issue types have loaded.
    void forms.open(load, { issue, issueTypes: issueTypes() ?? [], resolutionTypes: resolutionTypes() ?? [] });
  };
  return { canResolve, resolve };
}

/** All issues of the period, by day. */
@Component({
  selector: 'vaq-timesheet-issues-modal',
  imports: [PlaForms, PlaSharedModule, VaqTimesheetIssueListComponent],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.issues' | translate"
      [subtitle]="[employeeName(), period() | plaDateRange]">
      <pla-filter-bar [filterGroup]="vaqTeamTimesheetErrorAndExceptionFilter" />
      @for (group of groups(); track group.date) {
        <pla-section-heading [label]="getHeaderDate(group.date)" />
        <vaq-timesheet-issue-list
          class="pla-surface"
          [groups]="[group.issues]"
          [personaName]="getPersonaName(group.persona)"
          [canResolve]="resolution.canResolve"
          (issueClicked)="openIssueResolutionModal($event)" />
      } @empty {
        <pla-list-placeholder>{{
          'vaq.ta.page.employee.timesheet.summary.noDataAvailable' | translate
        }}</pla-list-placeholder>
      }
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
})
export class VaqTimesheetIssuesModalComponent {
  private readonly store = inject(Store);
  private readonly dates = inject(PlaDatePipe);
  private readonly byDate = this.store.selectSignal(Select.selectIssuesByDate);
  /**
   * The same filter as an observable, which the filter bar's configuration takes; `groups` needs
   * it as a signal.
   */
  private readonly errorAndExceptionFilter$ = this.store.select(Select.selectIssueFilter);
  private readonly filter = this.store.selectSignal(Select.selectIssueFilter);
  protected readonly employeeName = injectEmployeeName();

  @Input() managerLoggedIn = false;
  @Input() resolutionTypes?: VaqResolutionType[] | null;
  /** For issues that show a duration. None does yet. */
  @Input() durationTimeFormatDisplayOption?: DurationOption;

  /**
   * Passed as a function because the inputs aren't set yet when this field is initialized:
   * `managerLoggedIn` would be read as false for good. Anyone but a manager gets null, so for them
   * no issue is resolvable.
   */
  protected readonly resolution = injectIssueResolution(() => (this.managerLoggedIn ? this.resolutionTypes : null));
  protected readonly period = this.store.selectSignal(Select.selectPeriod);
  /**
   * `entries[0]` exists because `selectIssuesByDate` leaves out days without issues. The filter
   * can still empty a day, so days are checked again afterwards: one with nothing but exceptions
   * disappears, heading included, while 'errors' is chosen.
   */
  protected readonly groups = computed(() =>
    [...this.byDate()]
      .map(([date, entries]) => ({
        date,
        persona: entries[0].persona,
        issues: entries.map(({ issue }) => issue).filter(issue => this.displayCurrentItem(issue)),
      }))
      .filter(({ issues }) => issues.length),
  );
  /**
   * The bar handles a selection as a list even for a single choice, hence the wrapping in `[kind]`
   * on the way in and `kind[0]` on the way out.
   */
  protected readonly vaqTeamTimesheetErrorAndExceptionFilter: FilterBarConfig = {
    filters: [
      {
        name: 'kind',
        label: { translationKey: 'vaq.ta.page.employee.timesheet.issues.filter' },
        type: SelectorMode.SINGLE_SELECT,
        clearable: true,
        options: [
          { value: 'errors', label: { translationKey: 'vaq.ta.page.employee.timesheet.day.hasErrors' } },
          { value: 'exceptions', label: { translationKey: 'vaq.ta.page.employee.timesheet.day.hasExceptions' } },
        ],
      },
    ],
    currentValues: { kind: { fromObservable: this.errorAndExceptionFilter$.pipe(map(kind => (kind ? [kind] : []))) } },
    // Clearing the choice leaves an empty list, whose first item is undefined. It is stored as
    // null, which shows all issues.
    save: ({ kind }) => this.store.dispatch(vaqSetIssueFilter({ filter: kind[0] ?? null })),
  };

  protected getHeaderDate(date: string) {
    return this.dates.transform(date, 'materialDate');
  }

  /**
   * If the name is empty, the list leaves out its line and makes the issue's label the primary
   * line.
   */
  protected getPersonaName(persona?: VaqPersona): string {
    return vaqNameOf(persona?.employee);
  }

  protected openIssueResolutionModal(issue: Issue): void {
    this.resolution.resolve(issue);
  }

  private displayCurrentItem({ error }: Issue): boolean {
    // Compares with the choice that would hide the issue. With 'errors' chosen, an error is
    // compared with 'exceptions', differs and stays; an exception is compared with 'errors',
    // matches and goes. Null matches neither, so both kinds stay.
    return this.filter() !== (error ? 'exceptions' : 'errors');
  }
}

/** Another name of the modal. @public */
export { VaqTimesheetIssuesModalComponent as VaqAllIssuesModal };
