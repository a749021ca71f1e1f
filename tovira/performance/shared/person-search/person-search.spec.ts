/*
 * Tests the person search against a stubbed server, calling the component's handlers directly
 * instead of working its search bar. The shared setup starts the app, sets the inputs and records
 * what goes into the two selection streams. The stub is given a fixed list of people, so leaving
 * out the excluded ones is up to the component.
 */
import { TestBed } from '@angular/core/testing';
import { refusal, startApp } from '@tovira/testing';
import { Subject } from 'rxjs';
import { CHECK_IN_PERMISSION, type PerformanceUser } from '../../core';
import { IDA, TOM, fakePerson } from '../../core/testing';
import * as area from '../../performance.area';
import { PerformancePersonSearchComponent } from './person-search.component';

const UMA = fakePerson('uma', 'Uma', 'Rao');

async function setup(inputs: Record<string, unknown>) {
  const app = await startApp({
    area,
    server: server => server.onGraphQl('searchPeople', { searchPeople: [IDA, TOM, UMA] }),
  });
  const fixture = TestBed.createComponent(PerformancePersonSearchComponent);
  const log: string[] = [];
  const noting = (what: string) => {
    const stream = new Subject<PerformanceUser>();
    stream.subscribe(({ id }) => log.push(`${what} ${id}`));
    return stream;
  };
  // The test's own inputs come last, so they can override these defaults.
  const all = { displayEmptyState: true, personAdded$: noting('added'), personRemoved$: noting('removed'), ...inputs };
  for (const [name, value] of Object.entries(all)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const search = fixture.componentInstance;
  const type = (value: string) => search.onSearchInputChange(new CustomEvent('zuvChange', { detail: { value } }));
  return { app, search, log, type };
}

it('searches only once something is typed, and leaves out the excluded', async () => {
  const { app, type } = await setup({
    placeholder: 'Who?',
    excludedPersonList: ['ida'],
    filterOptions: CHECK_IN_PERMISSION,
  });
  await app.shows('Who?');
  type(' r ');
  await app.shows('Tom Reed');
  expect(app.text()).not.toContain('Ida');
  // `toMatchObject` also compares the array's length, so this proves that the empty query at the
  // start sent no request, and that ' r ' was trimmed.
  expect(app.server.graphQlRequests('searchPeople')).toMatchObject([{ query: 'r', ...CHECK_IN_PERMISSION }]);
});

// The second query has to differ from the first, because an unchanged one starts no search.
it('shows an error and not "no results" after a failure, and searches again afterwards', async () => {
  const { app, type } = await setup({});
  app.server.onGraphQl('searchPeople', refusal(500));
  type('t');
  await app.shows('Try again');
  app.server.onGraphQl('searchPeople', { searchPeople: [TOM] });
  type('to');
  await app.shows('Tom Reed');
});

// Tom stays in `selectedPersonList` throughout, as nothing here updates the input. Uma therefore
// meets 1 >= 1, and only Tom's removal is logged.
it('at the limit, people can be removed but not added', async () => {
  const { app, search, log } = await setup({ selectable: true, maxSelectable: 1, selectedPersonList: [TOM] });
  search.handleSelectPerson(UMA);
  search.handleSelectPerson(TOM);
  expect(log).toEqual(['removed tom']);
  await vi.waitFor(() => expect(app.toasts).toEqual(['You can pick up to 1 people']));
});
