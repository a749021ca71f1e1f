/*
 * Lists the enabled links of a person's hub and opens the chosen page beside it. The person input
 * is turned into one set of links, which feeds the list, the automatic opening and the analytics
 * events. Whether a page may still open by itself depends on two pieces of state: the user's
 * choice so far and the route in the split view outlet. Clicks and automatic opening both end in
 * openPage, so re-authentication applies to both.
 */
import { Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavigationDataService, SPLIT_VIEW_OUTLET, isSplitViewSupported$ } from '@frame/navigation';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import type { HubLink, HubPerson } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { combineLatest, filter, from, map, mergeMap, switchMap, take, withLatestFrom } from 'rxjs';
import { follow } from '../follow';
import { HubLinksService } from './hub-links.service';

/** By page, the analytics events for a user who can see it and for one who cannot. */
const TRACKED = [
  ['EmploymentPage', 'Person hub: can see salary', 'Person hub: cannot see salary'],
  ['EmergencyContactsPage', 'Person hub: can see emergency contacts', 'Person hub: cannot see emergency contacts'],
  ['LicensesPage', 'Person hub: can see licenses', 'Person hub: cannot see licenses'],
] as const;

/** The hub's list of pages. On a wide screen they open beside the hub, and the first one opens automatically. */
@Component({
  selector: 'pla-person-hub-options',
  imports: [PlaSharedModule],
  providers: [HubLinksService],
  template: `
    @if (managerLinks()?.length) {
      <div class="pla-surface pla-divided" role="list">
        @for (link of managerLinks(); track link.destination.page) {
          <zuv-list-item
            [attr.data-automation]="link.destination.page"
            [selected]="isOpenBeside(link)"
            (zuvListItemClicked)="linkClicked(link)">
            <zuv-icon slot="left" color="currentColor" [name]="link.icon" />
            <p class="zuv-line-primary">{{ link.label | plaLocalizedString }}</p>
            @if (link.subLabel | async; as subLabel) {
              <p class="zuv-line-tertiary">{{ subLabel }}</p>
            }
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        }
      </div>
    }
  `,
  styles: `
    zuv-icon[slot='left'] {
      color: var(--ion-color-primary);
    }
  `,
})
export class PersonHubOptionsComponent {
  private readonly hubLinks = inject(HubLinksService);
  private readonly navigation = inject(NavigationDataService);
  private readonly auth = inject(AuthManagementService);
  private readonly pendoService = inject(PendoService);
  private readonly router = inject(Router);
  private readonly shouldNavigateToSplitView$ = inject(isSplitViewSupported$);

  readonly person = input.required<HubPerson>();

  /**
   * Calling getLinks again would create new enabled$ streams with checks of their own, so all
   * users of the links share this signal.
   */
  private readonly links = computed(() => this.hubLinks.getLinks(this.person()));
  protected readonly managerLinks = follow(this.links, enabledOf);
  /** The first segment of the route that is open beside the hub. */
  private readonly besideHub = toSignal(this.router.events.pipe(map(() => this.routeBesideHub())), {
    initialValue: this.routeBesideHub(),
  });
  /** From then on, no page opens automatically: it would take the place of the one that is still opening. */
  private hasUserChosen = false;

  /**
   * The subscriptions are set up here because toObservable and takeUntilDestroyed need an
   * injection context.
   */
  constructor() {
    const links$ = toObservable(this.links);
    // Waits for the first enabled link, once per set of links. Room, user choice and open route
    // are tested at that moment only: if one of them stands in the way, the link is dropped and
    // not tried again later. New links for another person start a new wait and cancel the old one.
    links$
      .pipe(
        switchMap(links =>
          enabledOf(links).pipe(
            map(([first]) => first),
            filter(Boolean),
            take(1),
          ),
        ),
        withLatestFrom(this.shouldNavigateToSplitView$),
        filter(([, hasRoom]) => hasRoom && !this.hasUserChosen && !this.routeBesideHub()),
        takeUntilDestroyed(),
      )
      .subscribe(([link]) => this.openPage(link));
    // Only the first set of links is tracked, so a later change of person sends no further events.
    links$
      .pipe(
        take(1),
        mergeMap(links => this.pendoTagHubOptions(links)),
        takeUntilDestroyed(),
      )
      .subscribe(eventName => this.pendoService.track({ eventName }));
  }

  linkClicked(link: HubLink): void {
    // Has to be set before openPage: during re-authentication the route beside the hub is still
    // empty and could not hold back an automatic opening.
    this.hasUserChosen = true;
    this.openPage(link);
  }

  private openPage({ destination: { page, params, queryParams } }: HubLink): void {
    // Kept as a function so that performHighRiskTask can run it later, after its own check.
    const open = () => this.navigation.forward(page, { params, queryParams, inSplit: true });
    if (page === 'EmploymentPage') this.auth.performHighRiskTask(open);
    else open();
  }

  protected isOpenBeside({ destination }: HubLink): boolean {
    // Only first segments are compared, so a route like employment/:id matches an open employment
    // page. The test for an open route comes first, because otherwise a page without a route would
    // count as selected when nothing is open: undefined equals undefined.
    return !!this.besideHub() && this.navigation.getRoute(destination.page)?.split('/')[0] === this.besideHub();
  }

  private routeBesideHub(): string | undefined {
    // Gives undefined when the URL has no split view outlet or the outlet has no segments.
    return this.router.parseUrl(this.router.url).root.children[SPLIT_VIEW_OUTLET]?.segments[0]?.path;
  }

  private pendoTagHubOptions(links: HubLink[]) {
    // Yields one event name per tracked page. A page without a link counts as one the user cannot
    // see, and the one-element array is flattened by mergeMap into a single event.
    return from(TRACKED).pipe(
      mergeMap(([page, canSee, cannotSee]) => {
        const link = links.find(({ destination }) => destination.page === page);
        return link
          ? link.enabled$.pipe(
              take(1),
              map(isEnabled => (isEnabled ? canSee : cannotSee)),
            )
          : [cannotSee];
      }),
    );
  }
}

function enabledOf(links: HubLink[]) {
  // Emits nothing until each link has answered, and for an empty list it completes without
  // emitting. With answers true, false, true, the first and third links remain in their order.
  return combineLatest(links.map(link => link.enabled$)).pipe(
    map(enabled => links.filter((_link, index) => enabled[index])),
  );
}
