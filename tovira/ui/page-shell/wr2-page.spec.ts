/*
 * Checks where the back button leads and what an embedded page reports to the application around
 * it. `openPage` starts the app with the routes of `area`, and `NewsPage` puts a `wr2-page` on one
 * of them. The router creates that component, so the tests steer it through signals at module
 * level, which `beforeEach` resets.
 */
import { Component, makeEnvironmentProviders, signal } from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { LumenoCommon } from '@shell/common';
import { openPage } from '@tovira/testing';
import { of } from 'rxjs';
import { Wr2IframeService, Wr2RenderStyleService } from './embedding';
import { Wr2PageComponent } from './wr2-page.component';

const parentRoute = signal<string | null>(null);
const overrideBackButton = signal(false);
const title = signal('');
const backButtonClicked = vi.fn();

@Component({
  imports: [Wr2PageComponent],
  template: `
    <wr2-page
      [pageTitle]="title()"
      [parentRoute]="parentRoute()"
      [overrideBackButton]="overrideBackButton()"
      (backButtonClicked)="backButtonClicked()" />
  `,
})
class NewsPage {
  readonly title = title;
  readonly parentRoute = parentRoute;
  readonly overrideBackButton = overrideBackButton;
  readonly backButtonClicked = backButtonClicked;
}

@Component({ template: '' })
class AnyPage {}

const area = {
  routes: [
    { path: 'before', component: AnyPage },
    { path: 'parent', component: AnyPage },
    { path: 'news', component: NewsPage },
  ],
  provideArea: () => makeEnvironmentProviders([]),
};

beforeEach(() => {
  parentRoute.set(null);
  overrideBackButton.set(false);
  title.set('mobile.support.support');
});

// Each row is a name, a situation and where the user should end up: a URL, or 'shell' or 'page'
// when a mock was called instead. The last row sets a parent as well, to show that the override
// comes first.
test.each([
  ['to the page below', {}, '/before'],
  ['to the page before, also when none lies below', { isRoot: true }, '/before'],
  ['to its parent, whatever lies below', { parent: '/parent' }, '/parent'],
  ['in the shell to the page below', { inShell: true }, '/before'],
  ['in the shell to what the shell has shown before, when none lies below', { inShell: true, isRoot: true }, 'shell'],
  ['where the page itself leads', { parent: '/parent', isOverridden: true }, 'page'],
])('the way back leads %s', async (_way, { isRoot, parent, inShell = false, isOverridden }: Situation, target) => {
  const shellBack = vi.spyOn(LumenoCommon.NAV, 'back').mockResolvedValue(undefined as never);
  // The mock is shared by the rows: a call left from an earlier one would make `way` answer
  // 'page'.
  backButtonClicked.mockClear();
  parentRoute.set(parent ?? null);
  overrideBackButton.set(!!isOverridden);
  const app = await openPage('before', { area, providers: [{ provide: runningInLumeno, useValue: inShell }] });
  const navigation = app.get(NavController);
  // `navigateRoot` leaves no page below in the outlet, but the browser history still holds
  // '/before', so going back by history ends there as well.
  await (isRoot ? navigation.navigateRoot('/news') : navigation.navigateForward('/news'));
  const header = await app.find('zuv-nav-header');
  header.dispatchEvent(new CustomEvent('zuvNavBackButtonSelected'));
  // Navigation finishes later, so this is polled; until then it gives the current URL.
  const way = () => (shellBack.mock.calls.length ? 'shell' : backButtonClicked.mock.calls.length ? 'page' : app.url);
  await expect.poll(way).toBe(target);
});

interface Situation {
  isRoot?: boolean;
  parent?: string;
  inShell?: boolean;
  isOverridden?: boolean;
}

test('when embedded, the page has no app bar and reports its title: when it is created, and each time it is entered', async () => {
  title.set('');
  const reported: string[] = [];
  const app = await openPage('news', {
    area,
    providers: [
      { provide: Wr2RenderStyleService, useValue: { isEmbedded$: of(true), delegatedAppBar$: of(true) } },
      { provide: Wr2IframeService, useValue: { updateParentNavTitle: (title: string) => reported.push(title) } },
    ],
  });
  await app.find('h1');
  expect(app.page.querySelector('zuv-nav-header')).toBeNull();
  title.set('mobile.support.support');
  await expect.poll(() => reported.length).toBeGreaterThan(0);
  // The page may have been entered before or after its title was set.
  const before = reported.length;
  // Entering subscribes to the title again, which delivers its latest value at once, so no polling
  // is needed. With one report before, two are expected, both 'Support'.
  app.page.dispatchEvent(new Event('ionViewDidEnter'));
  expect(reported).toEqual(Array(before + 1).fill('Support'));
});
