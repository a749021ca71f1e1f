/*
 * Starts an app with the real time store, dispatches actions and reads the result through
 * selectors, so reducers, feature registration and selectors are tested together. Each test starts
 * its own app, so no state passes between them.
 */
import { EnvironmentInjector, createEnvironmentInjector } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { startApp } from '@tovira/testing';
import { LoadPtaTransactionTypesSuccess, selectPtaTransactionTypes } from '../pta';
import { LoadManagerAccessSettingsSuccess, selectHasManagerAccess } from '../ptm';
import { provideTimeStore } from './provide-time-store';
import { TimeProductSelected } from './shared.slice';
import { selectTimeState } from './time.selectors';

/**
 * The records share the id 1, so a reducer that matched them by id would merge them into one. What
 * tells them apart is the name.
 */
const typesLoaded = (...types: [name: string, label: string][]) =>
  LoadPtaTransactionTypesSuccess({
    transactionTypes: types.map(([name, label]) => ({ id: 1, name, locName: name, label })),
  });

test('a second area keeps the state, and signing out empties all of it', async () => {
  const app = await startApp({ providers: [provideTimeStore()] });
  const state = app.store.selectSignal(selectTimeState);
  const start = state();
  app.store.dispatch(TimeProductSelected({ product: 'PTM' }));
  app.store.dispatch(typesLoaded(['ON', 'on']));
  const filled = state();

  // A child injector provides the feature a second time while the store already holds data, which
  // must not reset it to the initial state.
  createEnvironmentInjector([provideTimeStore()], app.get(EnvironmentInjector));
  expect(state()).toEqual(filled);
  app.store.dispatch(AuthActions.Logout());
  expect(state()).toEqual(start);
});

test('a later load replaces records in their place and keeps the others', async () => {
  const { store } = await startApp({ providers: [provideTimeStore()] });
  store.dispatch(typesLoaded(['ON', 'old'], ['OFF', 'off']));
  // ON is replaced at its first position, OFF stays although this load lacks it, and JOB is added
  // at the end: new, off, job.
  store.dispatch(typesLoaded(['JOB', 'job'], ['ON', 'new']));
  expect(
    store
      .selectSignal(selectPtaTransactionTypes)()
      .map(({ label }) => label),
  ).toEqual(['new', 'off', 'job']);
});

test('a response without settings does not make the user a manager', async () => {
  const { store } = await startApp({ providers: [provideTimeStore()] });
  store.dispatch(LoadManagerAccessSettingsSuccess({ settings: undefined }));
  expect(store.selectSignal(selectHasManagerAccess)()).toBe(false);
});
