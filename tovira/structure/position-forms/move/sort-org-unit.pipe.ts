/*
 * Sorts a copy, so the input keeps its order; numbers count by value, with "Unit 2" before "Unit
 * 10".
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { OrgUnit } from '../../core';

@Pipe({ name: 'sortOrgUnit' })
export class SortOrgUnitPipe implements PipeTransform {
  transform(units: readonly OrgUnit[] | undefined): OrgUnit[] {
    return [...(units ?? [])].sort((a, b) => a.orgUnitName.localeCompare(b.orgUnitName, undefined, { numeric: true }));
  }
}
