/*
 * Tells the giving code which rights, employee id and date preferences the user has. Consumers
 * inject the abstract GivingPreferences, whose factory hands out GivingPreferencesFacade, which
 * draws on feature flags, the user's own data and the current language. Tests or other setups can
 * thus provide a replacement under the abstract class.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslationService } from '@frame/language';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { combineLatest, filter, map, of, type Observable } from 'rxjs';

export interface GivingUserPreferences {
  language: string | null;
  /**
   * A pattern such as "mm/dd/yyyy". Without one, dates are formatted by the date pipe's own rules.
   */
  dateFormat?: string;
}

/** What the giving screens need to know about the user. */
@Injectable({ providedIn: 'root', useFactory: () => inject(GivingPreferencesFacade) })
export abstract class GivingPreferences {
  abstract canViewGiving(): Observable<boolean>;
  abstract canEditGiving(): Observable<boolean>;
  abstract getCurrentEmployeeId(): Observable<string>;
  /** For forms that offer the amount on a slider. */
  abstract showSlider(): Observable<boolean>;
  abstract getUserPreferences(): Observable<GivingUserPreferences>;

  /** Whether the user has both rights. @public */
  canViewAndEditGiving(): Observable<boolean> {
    // Emits once both rights are known, and again whenever one of them changes.
    return combineLatest([this.canViewGiving(), this.canEditGiving()]).pipe(map(([view, edit]) => view && edit));
  }
}

@Injectable({ providedIn: 'root' })
export class GivingPreferencesFacade extends GivingPreferences {
  private readonly flags = inject(FeatureFlagsService);
  private readonly myself = inject(MyselfDataService);
  private readonly userPreferences$ = inject(TranslationService).currentLang$.pipe(map(language => ({ language })));

  canViewGiving(): Observable<boolean> {
    return this.flags.isOn(['CORE_MYSELF_GIVING_VIEW']);
  }

  canEditGiving(): Observable<boolean> {
    return this.flags.isOn('CORE_MYSELF_GIVING_EDIT');
  }

  getCurrentEmployeeId(): Observable<string> {
    // Holds back empty ids, so that requests built on this wait for a real one instead of going
    // out without it.
    return this.myself.getMyEeid().pipe(filter(Boolean));
  }

  showSlider(): Observable<boolean> {
    return of(true);
  }

  getUserPreferences(): Observable<GivingUserPreferences> {
    return this.userPreferences$;
  }
}
