import { computed, inject, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { readForWrite } from '@tovira/core/http/record-writes';
import {
  LoadGroupLinkageSettings,
  PtmEmployeeGroupsService,
  selectGroupLinkageSettings,
  type PtmGroupLinkageSettings,
  type PtmGroupOption,
} from '@tovira/time/ptm';
import { firstValueFrom } from 'rxjs';
import { EntryForm, controlNameOf, type EntryGroup } from './entry-form';
import { findPrimaryGroupInGroupLinkage, type EntryViewModel } from './entry-rules';

/** For groups of labor metrics that are linked: the choice in the primary group limits the options of another. */
export function injectLinkedGroups() {
  const store = inject(Store);
  const entry = inject(EntryForm);
  const groupsService = inject(PtmEmployeeGroupsService);
  const linkageSettings = store.selectSignal(selectGroupLinkageSettings);
  const checks = signal(0);
  const emptyLists = signal<readonly string[]>([]);
  if (!linkageSettings()) store.dispatch(LoadGroupLinkageSettings());

  function loadGroupLinkage(settings: PtmGroupLinkageSettings | null, group: EntryGroup) {
    if (!settings?.isGroupLinkageEnabled) return undefined;
    const primary = entry.groupNumbered(findPrimaryGroupInGroupLinkage(settings, group.groupNumber));
    const option = primary && (entry.optionIn(primary) ?? primary.initialOption);
    return option ? { primaryGroupNumber: primary.groupNumber, selectedPrimaryGroupOption: option.code } : undefined;
  }

  /** Identifies the options that a group has with the present choice in its primary group. */
  const listOf = (group: EntryGroup) =>
    JSON.stringify([controlNameOf(group), loadGroupLinkage(linkageSettings(), group)]);

  /** Nobody can choose a job in a department that has none, so it isn't required there. */
  const isRequired = (group: EntryGroup) => !!group.defaultGroup && !emptyLists().includes(listOf(group));

  async function optionsOf(vm: EntryViewModel, group: EntryGroup): Promise<PtmGroupOption[]> {
    const list = listOf(group);
    const options = await loadOptions(vm, group);
    if (!options.length) emptyLists.update(lists => [...lists, list]);
    return options;
  }

  /**
   * The options that go with the choice in the primary group. If that request fails, all of them: the server checks the
   * entry anyway.
   */
  async function loadOptions(vm: EntryViewModel, group: EntryGroup): Promise<PtmGroupOption[]> {
    const link = loadGroupLinkage(linkageSettings(), group);
    const primary = entry.groupNumbered(link?.primaryGroupNumber);
    const chosen = primary?.options.find(({ code }) => code === link?.selectedPrimaryGroupOption);
    if (!primary || !chosen) return group.options;
    const request = { empId: vm.timesheet.empId, selected: { [primary.groupNumber]: chosen.id } };
    const answer = await firstValueFrom(readForWrite(groupsService.getEmployeeGroups(request))).catch(() => []);
    const linked = answer.find(({ groupId }) => groupId === group.groupNumber)?.options ?? group.options;
    return group.options.filter(({ id }) => linked.some(option => option.id === id));
  }

  /** Clears the choices that no longer go with the one in the changed group. */
  async function dropUnfitOptions(vm: EntryViewModel, changed: EntryGroup): Promise<void> {
    const chosen = entry.optionIn(changed);
    checks.update(count => count + 1);
    for (const group of entry.groups()) {
      if (loadGroupLinkage(linkageSettings(), group)?.primaryGroupNumber !== changed.groupNumber) continue;
      const options = await optionsOf(vm, group);
      // The user has made another choice meanwhile, which has a check of its own.
      if (entry.optionIn(changed) !== chosen) break;
      if (!options.some(({ id }) => id === entry.optionIn(group)?.id)) entry.set(controlNameOf(group), null);
    }
    checks.update(count => count - 1);
  }

  /** While this is true, the entry may have a job that isn't done in its department, so it can't be saved yet. */
  const isChecking = computed(() => checks() > 0);

  return { optionsOf, dropUnfitOptions, isChecking, isRequired };
}
