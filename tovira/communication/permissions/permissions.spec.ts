/*
 * Runs the app against a fake server and checks how permissions become feature flags. The news
 * flag is switched on in the store throughout, so its absence shows that the permission overrides
 * it. The other flag has no mapping and must stay on in all cases.
 */
import { AuthActions } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { AppSetOffline } from '@tovira/core/state/app.actions';
import { refusal, startApp } from '@tovira/testing';
import { firstValueFrom } from 'rxjs';
import { provideCommunicationRoot } from '../communication.root';
import { PERMISSIONS_PATH, QUALIFIED_ROLES_PATH, WebPermissionType } from './permissions-api';
import { WebPermissionsFacade } from './web-permissions.facade';

const GRANTED = { authz: [{ rerId: 4559, permissions: { read: true } }] };

/**
 * Takes the server's first answer, so each test chooses what the app gets on start.
 */
async function start(answer: object) {
  const app = await startApp({
    flags: ['CORE_NEWS_INFORMATION_VIEW', 'CORE_MYSELF_VIEW'],
    providers: [provideCommunicationRoot()],
    server: server => server.on('POST', PERMISSIONS_PATH, answer),
  });
  // Waits until the app has asked by itself, so that a test replaces the answer only after the
  // first request. Before that, reading the body of a missing request throws and waitFor tries
  // again.
  await vi.waitFor(() => expect(app.server.requests('POST', PERMISSIONS_PATH)[0].body).toEqual({ authz: [4559] }));
  const flags = () =>
    firstValueFrom(app.get(FeatureFlagsService).getEnabledFlags(['CORE_NEWS_INFORMATION_VIEW', 'CORE_MYSELF_VIEW']));
  return { app, flags, permissions: app.get(WebPermissionsFacade) };
}

// Each answer must leave the flag off. The id as text fails because '4559' and 4559 are not
// strictly equal.
test.each([
  ['no entry', { authz: [] }],
  ['an entry without read', { authz: [{ rerId: 4559, permissions: {} }] }],
  ['an id as text', { authz: [{ rerId: '4559', permissions: { read: true } }] }],
  ['a failure', refusal(403)],
])('after %s there is no news, until the permission comes', async (_, answer) => {
  const { app, flags, permissions } = await start(answer);
  expect(await flags()).toEqual(['CORE_MYSELF_VIEW']);
  app.server.on('POST', PERMISSIONS_PATH, GRANTED);
  // Asks again by hand, as nothing else triggers a load here.
  permissions.loadPermissions([4559]);
  await vi.waitFor(async () => expect(await flags()).toEqual(['CORE_NEWS_INFORMATION_VIEW', 'CORE_MYSELF_VIEW']));
});

test('after a start without a network, the permissions load when it is back', async () => {
  const { app, flags } = await start(refusal(0));
  app.server.on('POST', PERMISSIONS_PATH, GRANTED);
  // This action alone must cause the second request; the test does not call loadPermissions.
  app.store.dispatch(AppSetOffline({ isOffline: false }));
  await vi.waitFor(async () => expect(await flags()).toEqual(['CORE_NEWS_INFORMATION_VIEW', 'CORE_MYSELF_VIEW']));
});

test('roles are kept by employee, and signing out clears everything', async () => {
  const { app, permissions } = await start(GRANTED);
  // Reads the current value from the store and does not load anything.
  const mayEdit = (eeid: string) =>
    firstValueFrom(permissions.getEmployeeQualifiedForUserRole$(eeid, 'C', WebPermissionType.edit));
  app.server.on('GET', QUALIFIED_ROLES_PATH, [{ name: 'Manager', permissions: { edit: true } }]);
  permissions.loadUserQualifiedRolesForEmployee('2', 'C', 1);
  // Roles were loaded for employee 2 only, so employee 3 must not profit from them.
  await vi.waitFor(async () => expect([await mayEdit('2'), await mayEdit('3')]).toEqual([true, false]));

  app.store.dispatch({ type: AuthActions.Logout.type, payload: {} });
  // Read without waiting, so the state has to be cleared as soon as the action is dispatched.
  expect([await mayEdit('2'), await firstValueFrom(permissions.getPermissions$())]).toEqual([false, []]);
});
