/*
 * Builds the links of a person's hub and works out for each whether it is enabled. Record links,
 * team links and those contributed through personHubLinks are joined in that order. Each link's
 * own enabled$ is then combined with the check of its page, so both have to agree. Disabled links
 * stay in the result, and the caller has to filter them by enabled$.
 */
import { Injectable, Injector, inject } from '@angular/core';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { PagesService } from '@frame/navigation';
import { PersonHubViewMode, personHubLinks, type EmployeeId, type HubLink, type HubPerson } from '@tovira/core/people';
import { catchError, combineLatest, map, of, shareReplay, switchMap, type Observable } from 'rxjs';
import { EmployeeRightsService, JOB_FLAGS, PERSONAL_INFO_FLAGS } from '../employee-rights.service';

/** Tells the hub how many licences expire soon. */
export abstract class LicenseSummaryProvider {
  abstract getLicenseSummary$(id: EmployeeId): Observable<{ expiringCount: number }>;
}

/** The pages behind a person's hub, and who may open which. */
@Injectable()
export class HubLinksService {
  private readonly injector = inject(Injector);
  private readonly flags = inject(FeatureFlagsService);
  private readonly rights = inject(EmployeeRightsService);
  private readonly pages = inject(PagesService);
  private readonly translation = inject(TranslationService);
  /**
   * Without a provider, the licences link just has an empty second line.
   */
  private readonly licenses = inject(LicenseSummaryProvider, { optional: true });
  /**
   * Each source is a function that gets the injector and the person and may return several links.
   */
  private readonly furtherLinks = inject(personHubLinks, { optional: true }) ?? [];

  /**
   * The order matters beyond the display: on a wide screen the hub opens the first enabled link by
   * itself.
   */
  getLinks(person: HubPerson): HubLink[] {
    const links = [
      ...this.recordLinks(person),
      ...this.teamLinks(person),
      ...this.furtherLinks.flatMap(source => source(this.injector, person)),
    ];
    // A link's own enabled$ is subscribed to only while its page is enabled. Sharing the replayed
    // result lets the list, the automatic opening and the analytics use one check, which ends when
    // the last subscriber leaves.
    return links.map(link => ({
      ...link,
      enabled$: this.isPageEnabled(link, person).pipe(
        switchMap(isEnabled => (isEnabled ? link.enabled$ : of(false))),
        shareReplay({ bufferSize: 1, refCount: true }),
      ),
    }));
  }

  /**
   * A count of 0 gives no text, 1 the singular text and 3 the plural one with its count. The
   * language is combined in only as a trigger, so that the text is translated again when it
   * changes. A failed summary also gives no text, which leaves the link itself intact.
   */
  resolveLicensesSubLabel$(id: EmployeeId): Observable<string> {
    if (!this.licenses) return of('');
    return combineLatest([this.licenses.getLicenseSummary$(id), this.translation.currentLang$]).pipe(
      map(([{ expiringCount: count }]) => {
        if (count === 1) return this.translation.instant('mobile.people.licenses.oneExpiringSoon');
        return count > 1 ? this.translation.instant('mobile.people.licenses.multipleExpiringSoon', { count }) : '';
      }),
      catchError(() => of('')),
    );
  }

  /**
   * The personal page's flag is for the profiles of colleagues, and the history page's flag is for the user's own
   * history. For everybody else, only the link's flags decide.
   */
  private isPageEnabled({ destination: { page } }: HubLink, { isMyself }: HubPerson): Observable<boolean> {
    // On the user's own hub PersonalPage skips the page check and EmploymentHistoryPage goes
    // through it; on another person's hub it is the other way round.
    return page === (isMyself ? 'PersonalPage' : 'EmploymentHistoryPage') ? of(true) : this.pages.isPageEnabled(page);
  }

  private recordLinks({ profile: { id, terminationInfo }, isMyself, viewMode }: HubPerson): HubLink[] {
    const isManaged = viewMode === PersonHubViewMode.MANAGER;
    // Somebody who is neither the user nor seen in manager mode gets no record links, whatever the
    // flags say.
    if (!isMyself && !isManaged) return [];
    // For the user's own record, a plain true can take the place of a list of flags; the remaining
    // arguments are the flags for a team member's record.
    const may = (own: readonly FeatureFlagId[] | boolean, ...team: FeatureFlagId[]) =>
      this.rights.may(id, { own, team });
    // The entries are listed whatever the rights are, and enabled$ decides later. Termination
    // needs terminationInfo before a right is even asked for. Parameter names have to fit the
    // target page: emergency contacts take eeid where the others take id. The hub also finds links
    // by page name, so renaming a page here affects its analytics and its re-authentication.
    return [
      {
        icon: 'person',
        label: { translationKey: 'mobile.person.personalInfo' },
        // The page also has the pronunciation of the name, which everybody sees.
        enabled$: combineLatest([
          this.rights.may(id, PERSONAL_INFO_FLAGS),
          this.flags.isOn('NAME_PRONUNCIATION_FEATURE_ENABLED'),
        ]).pipe(map(rights => rights.includes(true))),
        destination: { page: 'PersonalPage', params: { id } },
      },
      {
        icon: 'briefcase',
        label: { translationKey: 'mobile.person.employmentInfo' },
        enabled$: may(true, ...JOB_FLAGS),
        destination: { page: 'EmploymentPage', params: { id } },
      },
      {
        icon: 'history',
        label: { translationKey: 'mobile.people.employmentHistory' },
        enabled$: may(['CORE_MYSELF_JOB_HISTORY_SUMMARY'], 'CORE_TEAM_JOB_HISTORY_SUMMARY'),
        destination: { page: 'EmploymentHistoryPage', params: { id } },
      },
      {
        icon: 'call',
        label: { translationKey: 'pellora.People_EmergencyContacts_Title_EmergencyContacts' },
        enabled$: may(['CORE_MYSELF_EMERGENCY_CONTACTS_VIEW'], 'CORE_TEAM_EMERGENCY_CONTACTS_VIEW'),
        destination: { page: 'EmergencyContactsPage', params: { eeid: id } },
      },
      {
        icon: 'ribbon-sharp',
        label: { translationKey: 'pellora.LicenseAndCert' },
        subLabel: this.resolveLicensesSubLabel$(id),
        enabled$: may(true, 'CORE_TEAM_LICENSE_VIEW'),
        destination: { page: 'LicensesPage', params: { id } },
      },
      {
        icon: 'flag',
        label: { translationKey: 'mobile.people.lifeEvents' },
        enabled$: of(isMyself),
        destination: { page: 'LifeEventsPage' },
      },
      {
        icon: 'log-out',
        label: { translationKey: 'pellora.TerminationInformation' },
        enabled$: terminationInfo ? may(true, 'CORE_TEAM_TERMINATION_VIEW') : of(false),
        destination: { page: 'TerminationInfoPage', params: { id } },
      },
    ];
  }

  /**
   * Only the view mode counts here. The fixed true leaves the decision to the page check in
   * getLinks, and these pages take the id as employeeId.
   */
  private teamLinks({ profile: { id: employeeId }, viewMode }: HubPerson): HubLink[] {
    if (viewMode !== PersonHubViewMode.MANAGER) return [];
    return [
      {
        icon: 'trophy-sharp',
        label: { translationKey: 'mobile.menu.developmentAndFeedback' },
        enabled$: of(true),
        destination: { page: 'CareerDevelopmentHubPage', params: { employeeId } },
      },
      {
        icon: 'newspaper-outline',
        label: { translationKey: 'mobile.talent.teamNews' },
        enabled$: of(true),
        destination: { page: 'EmployeeNewsListPage', params: { employeeId } },
      },
    ];
  }
}
