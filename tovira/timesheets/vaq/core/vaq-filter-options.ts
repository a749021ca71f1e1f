/*
 * Supplies the choices of the timesheet filters from lists in the store. The base class answers
 * the questions of the selector about loading and paging, and each subclass only pairs a selector
 * with a function that converts its list. Nothing here requests data, so the options appear once
 * something else has put the list into the store.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { VaqTimeHelperService, type VaqPayGroupInfo } from '@tovira/time/vaq';
import type { OptionsSource } from '@tovira/ui/option-selector';
import { filter, map, of, type Observable } from 'rxjs';
import { convertTeamsToFilterOptions, option, type Option } from './vaq-team-options';
import * as Select from './vaq-timesheet.selectors';

/** Options from a list that is already in the store. */
abstract class StoredOptions implements OptionsSource<string> {
  private readonly store = inject(Store);

  abstract items(): Observable<Option[]>;
  /**
   * The stored list is complete, so there are no further pages, and a refresh does nothing.
   */
  loading = () => of(false);
  hasMore = () => of(false);
  error = () => of(false);
  loadMore = () => this.refreshData();
  refreshData = () => undefined;

  protected optionsOf<T>(selector: (state: object) => T[] | null | undefined, convert: (list: T[]) => Option[]) {
    const list$ = this.store.select(selector);
    // Holds back until the list exists. An empty list passes and gives no options, but null or
    // undefined gives no value at all.
    return list$.pipe(filter(Boolean), map(convert));
  }
}

@Injectable({ providedIn: 'root' })
export class VaqFieldFilterOptions extends StoredOptions {
  private readonly translation = inject(TranslationService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  /**
   * The converter is defined below, which works because it is looked up only when items is called.
   * As an arrow function it keeps its instance when it is passed on, which it needs for the
   * labels.
   */
  items = () => this.optionsOf(Select.selectChangedFields, this.convertFieldsToFilterOptions);
  convertFieldsToFilterOptions = (fields: string[]) => fields.map(field => option(this.labelOf(field), field));

  labelOf(field: string): string {
    // Fields that are punch types use the label of the punch. Others get a key built from their
    // name, so a new field needs a translation under that key.
    return this.translation.instant(this.vaqTimeHelperService.getPunchType(field) ?? `vaq.ta.${field}`);
  }
}

@Injectable({ providedIn: 'root' })
export class VaqUpdatedByFilterOptions extends StoredOptions {
  items = () => this.optionsOf(Select.selectChangeAuthors, this.convertUpdatedByToFilterOptions);
  convertUpdatedByToFilterOptions = (names: string[]) => names.map(name => option(name));
}

@Injectable({ providedIn: 'root' })
export class VaqCodeFilterOptions extends StoredOptions {
  items = () => this.optionsOf(Select.selectChangedTimeCodes, this.convertUpdatedByToFilterOptions);
  /**
   * Only the code of a record is used, so the option doesn't show a description.
   */
  convertUpdatedByToFilterOptions = (records: { code: string }[]) => records.map(({ code }) => option(code));
}

@Injectable({ providedIn: 'root' })
export class VaqConfigGroupFilterOptions extends StoredOptions {
  items = () => this.optionsOf(Select.selectConfigGroups, this.convertConfigGroupsToFilterOptions);
  /**
   * The name is shown, but the filter works with the id, so groups with the same name stay
   * distinct.
   */
  convertConfigGroupsToFilterOptions = (groups: VaqPayGroupInfo['configGroups']) =>
    groups.map(({ id, name }) => option(name, id));
}

@Injectable({ providedIn: 'root' })
export class VaqPayGroupFilterOptions extends StoredOptions {
  items = () => this.optionsOf(Select.selectPayGroups, this.convertPayGroupsToFilterOptions);
  /**
   * A pay group without a description can still be chosen, with an empty label.
   */
  convertPayGroupsToFilterOptions = (groups: VaqPayGroupInfo['payGroups']) =>
    groups.map(({ id, description }) => option(description ?? '', id));
}

/** The teams for timesheets. Time off has other ones. */
@Injectable({ providedIn: 'root' })
export class VaqTeamFilterOptions extends StoredOptions {
  items = () => this.optionsOf(Select.selectTeams, convertTeamsToFilterOptions);
}
