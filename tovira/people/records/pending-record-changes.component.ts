/*
 * Shows a banner with the number of pending items for one employee and job code, and requests the
 * list again when it may be out of date. The inputs form `query`, which both picks the list to
 * follow in the facade and serves as payload of the load action. The result comes back through
 * `list` and `count`. A load follows a new query, a return to the page, a processed inbox item or
 * a call from `keepCurrent`.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Actions, ofType } from '@ngrx/effects';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Store } from '@ngrx/store';
import { InboxItemProcessed, LoadPendingInboxItemsById } from '@tovira/communication';
import { PendingInboxItemsFacade } from '@tovira/core/inbox/pending-inbox-items.facade';
import type { EmployeeId } from '@tovira/core/people';
import type { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { whenReturned } from './record-page';

/** Says how many changes of one kind wait for approval, and leads to them. */
@Component({
  selector: 'pla-pending-record-changes',
  imports: [PlaSharedModule],
  template: `
    @if (count()) {
      <pla-section *plaRequiredFlags="viewPendingWorkflowRequestsFlag">
        <pla-smart-pending-items-banner [pendingItems]="count()" (pendingItemsClicked)="handlePendingItemsClicked()" />
      </pla-section>
    }
  `,
})
export class PendingRecordChangesComponent {
  private readonly store = inject(Store);
  private readonly pending = inject(PendingInboxItemsFacade);
  private readonly navigation = inject(NavigationDataService);

  readonly employeeId = input.required<EmployeeId>();
  readonly jobCode = input.required<WorkflowJobCode>();

  protected readonly viewPendingWorkflowRequestsFlag = ['INBOX_COUNTS_PELLORA'] as const;
  /**
   * Null while there is no employee id; `load` then dispatches nothing.
   */
  private readonly query = computed(() =>
    this.employeeId() ? { employeeId: this.employeeId(), jobCode: this.jobCode() } : null,
  );
  private readonly list = keepCurrent(
    follow(this.query, ({ employeeId, jobCode }) => this.pending.getPendingList(employeeId, jobCode)),
    () => this.load(),
  );
  /**
   * Undefined before there is a list and 0 for an empty one. The template shows no banner in
   * either case.
   */
  protected readonly count = computed(() => this.list()?.value.length);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const lifetime = inject(DestroyRef);
    effect(() => this.load());
    // Meanwhile, a change may have been decided.
    afterNextRender(() => {
      // `closest` finds the page only once the host is attached to it, hence the wait for a
      // render.
      const page = host.closest<HTMLElement>('.ion-page');
      // The listener stays on the page, which may outlive this component. Without the check, a
      // destroyed banner would go on loading.
      if (page) whenReturned(page, () => lifetime.destroyed || this.load());
    });
    // Reloads after any processed item, whichever employee or job code it belongs to.
    inject(Actions)
      .pipe(ofType(InboxItemProcessed), takeUntilDestroyed())
      .subscribe(() => this.load());
  }

  /**
   * Reads the query outside `untracked`, so that the effect in the constructor runs again when an
   * input changes. The dispatch is untracked, so signals read in its course don't trigger further
   * loads.
   */
  private load(): void {
    const query = this.query();
    if (query) untracked(() => this.store.dispatch(LoadPendingInboxItemsById(query)));
  }

  protected handlePendingItemsClicked(): void {
    this.navigation.forward('PendingWorkflowRequestsPage', { queryParams: this.query() });
  }
}
