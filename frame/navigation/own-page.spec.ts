/*
 * Checks how `injectQuery` and `injectPage` tie a page to its own address, in an app with two
 * small pages. Each `DayPage` puts itself into `dayPages` when it is created, and through
 * `shown()` the tests read and change the latest one. The array isn't emptied between tests, so
 * use `shown()` only after the test has opened a `DayPage`.
 */
import { Location } from '@angular/common';
import { Component } from '@angular/core';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { openPage } from '@tovira/testing';
import { PageHistory, injectPage } from './inject-page';
import { injectQuery } from './inject-query';
import { SPLIT_VIEW_OUTLET } from './router-state';

/**
 * Angular renders null as nothing, so without a shift the text is just the day.
 */
@Component({ host: { class: 'ion-page' }, template: '{{ day() }} {{ shift() }}' })
class DayPage {
  readonly day = injectQuery('day');
  readonly shift = injectQuery('shift');
  readonly page = injectPage();

  constructor() {
    dayPages.unshift(this);
  }
}

@Component({ host: { class: 'ion-page' }, template: 'The list' })
class ListPage {}

const dayPages: DayPage[] = [];
/** The latest one. */
const shown = () => dayPages[0];

/**
 * The list has a route in each outlet, so that it can be opened alone or beside another page.
 */
const area = {
  routes: [
    { path: 'day', component: DayPage },
    { path: 'list', component: ListPage },
    { path: 'list', component: ListPage, outlet: SPLIT_VIEW_OUTLET },
  ],
  provideArea: () => [] as never,
};

test('a page shows what its address says, also when only the query changes', async () => {
  const app = await openPage('day?day=Monday', { area });
  await app.shows('Monday');
  await app.open('day?day=Tuesday&shift=late');
  await app.shows('Tuesday late');
  app.get(Location).back();
  // The anchors matter: 'late' has to be gone again, too.
  await app.shows(/^Monday$/);
});

test('a covered page doesn’t follow the query of the page above it', async () => {
  const app = await openPage('day?day=Monday', { area });
  await app.open('list?day=Friday');
  await app.shows('The list');
  expect(shown().day()).toBe('Monday');
  // The list is on top now, so this choice must not reach the address: 'day=Saturday' stays as it
  // is.
  shown().day.set('Tuesday');
  await app.open('list?day=Saturday');
  expect(app.url).toBe('/list?day=Saturday');
  await app.open('day');
  await expect.poll(() => shown().day()).toBeNull();
});

test('what the user chooses is in the address, and Back still leads to the page before', async () => {
  const app = await openPage('list', { area });
  await app.open('day?day=Monday&from=menu');
  shown().day.set('Tuesday');
  shown().shift.set('late');
  // The new value can be read at once, while the address follows later and has to be polled.
  expect(shown().day()).toBe('Tuesday');
  await expect.poll(() => app.url).toBe('/day?day=Tuesday&from=menu&shift=late');
  shown().shift.set(null);
  await expect.poll(() => app.url).toBe('/day?day=Tuesday&from=menu');
  // One step back reaches the list, so the choices have replaced the history entry instead of
  // adding some.
  app.get(Location).back();
  await app.shows('The list');
});

test('a choice made while an earlier one goes into the address isn’t undone in between', async () => {
  const app = await openPage('day?day=Monday', { area });
  const days: (string | null)[] = [];
  app.get(Router).events.subscribe(event => {
    // Chooses again while 'Tuesday' is on its way into the address. `days` is empty only until the
    // first navigation ends, so later ones don't trigger this.
    if (event instanceof NavigationStart && !days.length) shown().day.set('Wednesday');
    if (event instanceof NavigationEnd) days.push(shown().day());
  });
  shown().day.set('Tuesday');
  await expect.poll(() => app.url).toBe('/day?day=Wednesday');
  // When the first navigation ends, the address still says Tuesday, but the page must already keep
  // Wednesday. The second navigation then writes it.
  expect(days).toEqual(['Wednesday', 'Wednesday']);
});

test.each(['the page before', 'another page'])('a finished page is left for %s, once', async before => {
  const app = await openPage('home', { area });
  if (before === 'the page before') await app.open('list?sort=name');
  await app.open('day');
  const finished = shown().page;
  expect(finished.isShown()).toBe(true);
  finished.leave('/list');
  await app.shows('The list');
  // '?sort=name' survives only if leaving leads back to the list that was open before. Otherwise
  // the list is opened afresh, without a query.
  expect(app.url).toBe(before === 'the page before' ? '/list?sort=name' : '/list');
  expect(finished.isShown()).toBe(false);
  app.get(Location).back();
  // One step back reaches the home page in both cases, so the finished page is no longer in
  // between.
  await expect.poll(() => app.url).toBe('/home');
});

test('a finished page is left for its list beside another page, where it was opened', async () => {
  const app = await openPage('home', { area });
  await app.open(`home(${SPLIT_VIEW_OUTLET}:list)`);
  await app.open('day');
  shown().page.leave('/list');
  await expect.poll(() => app.url).toBe(`/home(${SPLIT_VIEW_OUTLET}:list)`);
});

test('a late answer doesn’t move a user who has left the page, even if they have opened it again', async () => {
  const app = await openPage('list', { area });
  // Shows whether `leave` got as far as looking at the history. For a page that isn't shown, it
  // must not.
  const leaving = vi.spyOn(app.get(PageHistory), 'leadsBackTo');
  await app.open('day');
  const first = shown().page;
  await app.open('home');
  first.leave('/list');
  app.get(Location).back();
  // Back uncovers the same page object, which counts as shown again. The next step back leaves it
  // for good.
  await expect.poll(() => first.isShown()).toBe(true);
  app.get(Location).back();
  await app.shows('The list');
  await app.open('day');
  // Same address, but a new page object: the old one must not act for it.
  expect(shown().page).not.toBe(first);
  first.leave('/list');
  expect(leaving).not.toHaveBeenCalled();
  shown().page.leave('/list');
  expect(leaving).toHaveBeenCalledOnce();
});
