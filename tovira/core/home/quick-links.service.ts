import { Injectable, inject } from '@angular/core';
import { DataKeys } from '@shell/common/constants';
import { LumenoCommonHelperService } from '@shell/common/client';
import { runningInLumeno, type LocalizedString } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { PagesService, type PageId } from '@frame/navigation';
import { Store, createSelector } from '@ngrx/store';
import { catchError, combineLatest, defer, map, of, shareReplay, startWith, switchMap, type Observable } from 'rxjs';
import { pageIcon } from '../menu/page-icon';
import { pageMenu } from '../menu/page-menu';
import { injectWorkforceFeatures, isWorkforceFeature } from '../menu/workforce-pages';
import { MyselfDataService } from '../people/myself-data.service';
import { getEmployeePreferences } from '../state/employee-preferences.slice';

/**
 * A tile of the home page: users know them as shortcuts, and arrange them on the page "Shortcuts". The id is that of the
 * page which it opens.
 */
export interface QuickLink {
  id: string;
  label: LocalizedString;
  icon: string | null;
  imageUrl: string | null;
}

/** Whether a quick link is shown. The order of a list of choices is the user's, too. */
export interface ShortcutChoice {
  id: string;
  /** Without it, the link is switched on. */
  enabled?: boolean;
}

const QUICK_LINKS: readonly string[] = [
  ...pageMenu.main.filter(id => id !== 'HomePage'),
  'BusinessIntelligence',
  'PelloraLearning',
  'NotificationSettingsPage',
  ...pageMenu.system,
] satisfies PageId[];
export const isQuickLink = (id: string) => QUICK_LINKS.includes(id) || isWorkforceFeature(id);

/** Key of the quick links in the user's preferences. */
export const SHORTCUTS_PREFERENCE = 'shortcuts';

const getShortcutChoices = (employeeId: string) =>
  createSelector(
    getEmployeePreferences(employeeId),
    preferences => preferences?.[SHORTCUTS_PREFERENCE] as ShortcutChoice[] | undefined,
  );

const latest = { bufferSize: 1, refCount: true };

/** The home page's quick links: only those that the user may open, sorted and switched on or off as they chose. */
@Injectable({ providedIn: 'root' })
export class QuickLinksService {
  private readonly pages = inject(PagesService);
  private readonly store = inject(Store);
  private readonly myself = inject(MyselfDataService);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);

  private readonly workforceIds$ = injectWorkforceFeatures();
  readonly available$: Observable<QuickLink[]> = inject(FeatureFlagsService)
    .whenLoaded()
    .pipe(
      switchMap(() => this.workforceIds$),
      switchMap(workforceIds =>
        combineLatest(
          [...QUICK_LINKS, ...workforceIds].map(id =>
            this.pages.isPageEnabled(id).pipe(map(isEnabled => (isEnabled ? this.linkTo(id) : null))),
          ),
        ),
      ),
      map(links => links.filter(link => link !== null)),
      shareReplay(latest),
    );

  /** The user's choices, also for links that can't be shown now. */
  readonly chosen$ = this.loadChosen().pipe(shareReplay(latest));

  readonly arranged$: Observable<(QuickLink & ShortcutChoice)[]> = combineLatest([this.available$, this.chosen$]).pipe(
    map(([links, choices]) => arrange(links, choices)),
    shareReplay(latest),
  );

  readonly shown$: Observable<QuickLink[]> = this.arranged$.pipe(map(links => links.filter(({ enabled }) => enabled)));

  private loadChosen(): Observable<readonly ShortcutChoice[]> {
    // After a sign-out, only the shell still has the user's choices.
    const kept$ = defer(() =>
      this.runningInLumeno
        ? this.shellData.getUserData<{ values?: ShortcutChoice[] }>(DataKeys.TOV.shortcuts).pipe(
            map(stored => stored?.values ?? []),
            catchError(() => of([])),
            startWith([]),
          )
        : of([]),
    );
    const preferred$ = this.myself
      .getMyDefaultId()
      .pipe(switchMap(id => (id ? this.store.select(getShortcutChoices(id)) : of(undefined))));
    return combineLatest([preferred$, kept$]).pipe(map(([preferred, kept]) => preferred ?? kept));
  }

  private linkTo(id: string): QuickLink | null {
    const page = this.pages.getPageByPageName(id);
    return page && { id, label: page.label ?? {}, icon: pageIcon(page), imageUrl: page.iconImageURL ?? null };
  }
}

/** The links in the user's order, followed by new links, which are switched on. */
export function arrange<Link extends { id: string }>(
  links: readonly Link[],
  choices: readonly ShortcutChoice[],
): (Link & Required<ShortcutChoice>)[] {
  const arranged = choices.flatMap(({ id, enabled = true }) => {
    const link = links.find(candidate => candidate.id === id);
    return link ? [{ ...link, enabled }] : [];
  });
  const isNew = ({ id }: Link) => !choices.some(choice => choice.id === id);
  return [...arranged, ...links.filter(isNew).map(link => ({ ...link, enabled: true }))];
}

/**
 * The choices to save after the user has arranged the shown links. Others keep their places, such as those of the
 * workforce product while its menu hasn't loaded.
 */
export function withHidden(arranged: readonly ShortcutChoice[], earlier: readonly ShortcutChoice[]): ShortcutChoice[] {
  const isShown = ({ id }: ShortcutChoice) => arranged.some(choice => choice.id === id);
  const rest = [...arranged];
  return [...earlier.map(choice => (isShown(choice) ? rest.shift()! : choice)), ...rest];
}
