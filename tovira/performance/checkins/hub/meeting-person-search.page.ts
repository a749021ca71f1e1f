/*
 * Lets the user choose a person through the shared search and then opens the meetings with that
 * person. The choice arrives through a subject that is handed to the search as an input, and the
 * constructor turns it into navigation.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService, injectQuery } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { EMPTY, Subject, catchError, map } from 'rxjs';
import { CHECK_IN_PERMISSION, type PerformanceUser } from '../../core';
import {
  PerformancePersonSearchComponent,
  SEARCH_QUERY_PARAM,
} from '../../shared/person-search/person-search.component';
import { injectCheckinsUserId } from '../checkins-access';

/** Picks the person for a new meeting. */
@Component({
  imports: [PerformancePersonSearchComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/my-meetings" [pageTitle]="'mobile.perf.checkins.startOneOnOneMeeting' | translate" />
    </ion-header>
    <pla-performance-person-search
      displayEmptyState
      updateQueryParam
      [placeholder]="'mobile.perf.checkins.beforeSearchMessage' | translate"
      [excludedPersonList]="excludePersonList()"
      [filterOptions]="FILTER_OPTIONS"
      [currentSearchQuery]="searchQuery()"
      [personAdded$]="personAdded$" />
  `,
})
export class MeetingPersonSearchPage {
  protected readonly FILTER_OPTIONS = CHECK_IN_PERMISSION;
  protected readonly personAdded$ = new Subject<PerformanceUser>();
  protected readonly searchQuery = injectQuery(SEARCH_QUERY_PARAM);
  /**
   * Undefined until the user's id arrives, and it stays so if loading fails; nobody is excluded
   * then. Without catchError, reading the signal in the template would throw the error and break
   * the rendering of this page.
   */
  protected readonly excludePersonList = toSignal(
    injectCheckinsUserId().pipe(
      map(myId => [myId]),
      // The search shows the error if the gateway fails.
      catchError(() => EMPTY),
    ),
  );

  /**
   * Called without an argument, takeUntilDestroyed needs an injection context, so the subscription
   * has to be made here. Because the URL is replaced, going back from the meetings skips the
   * search.
   */
  constructor() {
    const nav = inject(NavigationDataService);
    this.personAdded$.pipe(takeUntilDestroyed()).subscribe(({ id }) =>
      nav.forward('MyMeetingsWithPersonPage', {
        params: { participantId: id },
        queryParams: { a: 'add' },
        replaceUrl: true,
      }),
    );
  }
}
