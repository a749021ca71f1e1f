/*
 * Shows the inbox as three tabs, with the `status` in the address deciding which one is open.
 * Choosing a tab only changes the address; the selected index follows from it, and a change of
 * index loads that list. Entering the page loads the current list as well.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { skip } from 'rxjs';
import { InboxStatus } from '../inbox-api';
import { inboxFeature, loadAgain } from '../inbox.slice';
import { InboxListComponent } from './inbox-list.component';

export interface InboxSegment {
  status: InboxStatus;
  /**
   * A translation key, which also serves as the tab's automation id.
   */
  label: string;
}

@Component({
  selector: 'pell-inbox',
  imports: [InboxListComponent, PlaSharedModule],
  template: `
    <ion-header><pla-app-bar [pageTitle]="'mobile.tabs.inbox' | translate" /></ion-header>
    <pla-tabs fill idPrefix="inbox" [selectedIndex]="current()" (selectedIndexChange)="segmentChanged($event)">
      @for (segment of segments; track segment.status) {
        <pla-tab
          [key]="segment.status"
          [label]="segment.label | translate"
          [daKey]="segment.label"
          [attr.data-automation]="segment.label">
          <ion-content><pla-inbox-list [status]="segment.status" /></ion-content>
        </pla-tab>
      }
    </pla-tabs>
  `,
})
export class InboxPage {
  private readonly store = inject(Store);
  private readonly lists = this.store.selectSignal(inboxFeature.selectSummaries);

  /**
   * The order counts: the index links a tab to its status in both directions, and the first entry
   * is the fallback.
   */
  protected readonly segments: InboxSegment[] = [
    { status: InboxStatus.Todo, label: 'pellora.ToDo_TitleCase' },
    { status: InboxStatus.Waiting, label: 'mobile.inbox.waiting' },
    { status: InboxStatus.Done, label: 'pellora.Done' },
  ];
  private readonly status = injectQuery('status');
  /**
   * `waiting` gives 1. A missing or unknown status gives -1 from `findIndex`, which `Math.max`
   * lifts to 0, the to-do list.
   */
  protected readonly current = computed(() =>
    Math.max(
      0,
      this.segments.findIndex(({ status }) => status === this.status()),
    ),
  );

  constructor() {
    // `ionViewWillEnter` loads the first list.
    const changes$ = toObservable(this.current).pipe(skip(1), takeUntilDestroyed());
    changes$.subscribe(() => this.load());
  }

  /**
   * Ionic keeps pages alive and calls this on each return, when the constructor doesn't run again.
   */
  ionViewWillEnter(): void {
    this.load();
  }

  /**
   * Doesn't load by itself; doing so would request the list twice, as the new index already
   * triggers it.
   */
  protected segmentChanged(index: number): void {
    this.status.set(this.segments[index].status);
  }

  private load(): void {
    const { status } = this.segments[this.current()];
    // The list may still be missing on a first visit. If pages were loaded, all of them are asked
    // for again, so the user keeps their place.
    this.store.dispatch(loadAgain(status, this.lists()[status]));
  }
}
