/*
 * Checks the rules for moving levels between the two lists and for the up and down buttons. Each
 * test builds the component through dualSelect with lists written as level codes, calls its public
 * methods and compares the codes in the resulting lists.
 */
import { TestBed } from '@angular/core/testing';
import { DialogService } from '@frame/ui/dialog.service';
import { startApp } from '@tovira/testing';
import { StructureRulesService, type OrgLevel } from '../../core';
import { LEVELS } from '../../testing';
import { SortByDualSelectComponent } from './sort-by-dual-select.component';

const levels = new StructureRulesService().mapToviraRules(LEVELS);
/**
 * Keeps the order of the codes, not that of the levels, and returns the shared objects themselves.
 * A code without a level adds nothing.
 */
const pick = (codes: string) =>
  codes.split(' ').flatMap(code => levels.filter(({ orgTypeCode }) => orgTypeCode === code));
const codesOf = (list: readonly OrgLevel[]) => list.map(({ orgTypeCode }) => orgTypeCode).join(' ');

async function dualSelect(available: string, chosen: string, marked = '') {
  await startApp();
  const fixture = TestBed.createComponent(SortByDualSelectComponent);
  fixture.componentRef.setInput('availableItems', pick(available));
  fixture.componentRef.setInput('chosenItems', pick(chosen));
  await fixture.whenStable();
  // Marks are set only after the inputs have been processed, because filling the lists clears
  // them.
  fixture.componentInstance.pendingSelectedSelection.set(pick(marked).map(({ orgTypeTitle }) => orgTypeTitle));
  return fixture.componentInstance;
}

// LOC and DEPT are passed in this order but expected as DEPT LOC, since available levels are
// sorted by title.
test.each([
  ['MAST COMP JOB', 'MAST COMP DEPT LOC JOB'],
  ['MAST COMP', 'MAST COMP DEPT LOC'],
])('levels added to "%s" are placed before the job level, or last', async (chosen, expected) => {
  const select = await dualSelect('LOC DEPT', chosen);
  select.moveAllUnselected();
  expect(codesOf(select.selectedSortBy())).toBe(expected);
});

// In the second case MAST is fixed, so DEPT isn't removed either and only LOC is available. The
// marks are gone in both cases.
test.each([
  ['DEPT', 'DEPT LOC'],
  ['MAST DEPT', 'LOC'],
])('removing "%s" leaves "%s" available, and no marks', async (marked, available) => {
  const select = await dualSelect('LOC', 'MAST COMP DEPT JOB', marked);
  select.removeFromSelectedSortBy();
  expect([codesOf(select.unselectedSortBy()), select.pendingSelectedSelection()]).toEqual([available, []]);
});

test('without a marked level, Add asks for one', async () => {
  const select = await dualSelect('LOC', 'MAST COMP');
  const show = vi.spyOn(TestBed.inject(DialogService), 'show').mockReturnValue();
  select.addToSelectedSortBy();
  expect([codesOf(select.selectedSortBy()), show.mock.calls]).toEqual(['MAST COMP', [['mobile.common.noneSelected']]]);
});

test('the companies can not be removed when their titles are translated', async () => {
  const select = await dualSelect('', 'MAST COMP LOC');
  // With these titles only the code can still identify a company level. LOC is removed, which
  // shows that the others stay because they are fixed.
  select.selectedSortBy.update(items => items.map(item => ({ ...item, orgTypeTitle: `Niveau ${item.order}` })));
  select.moveAllSelected();
  expect(codesOf(select.selectedSortBy())).toBe('MAST COMP');
});

// LOC is the first level below the companies and DEPT the last above the job level, so each can
// move in one direction. Two marks, a company, the job level or no mark disable both.
test.each([
  ['LOC', true, false],
  ['DEPT', false, true],
  ['LOC DEPT', true, true],
  ['COMP', true, true],
  ['JOB', true, true],
  ['', true, true],
])('with "%s" marked, up is disabled: %s, down: %s', async (marked, up, down) => {
  const select = await dualSelect('', 'MAST COMP LOC DEPT JOB', marked);
  expect([select.upDisabled(), select.downDisabled()]).toEqual([up, down]);
});
