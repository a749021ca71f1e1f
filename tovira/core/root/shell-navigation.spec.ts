import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { LoggerService, pageWindow } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { openOverlay } from '@tovira/testing/test-overlay';
import { Subject } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';
import { ShellNavigationService } from './shell-navigation.service';

@Component({ template: '' })
class EmptyPage {}

function setUp() {
  const messages = new Subject<unknown>();
  const told: unknown[] = [];
  const shell = {
    fromMessage: () => messages,
    postMessageWithoutResponse: (_action: string, _recipient: undefined, data: unknown) => told.push(data),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'home', component: EmptyPage },
        { path: 'settings', component: EmptyPage },
      ]),
      { provide: LoggerService, useClass: RecordingLogger },
      { provide: pageWindow, useValue: window },
      { provide: NavController, useValue: { setDirection: () => undefined } },
      { provide: InPageRedirectGuard, useValue: { targetOf: () => '/settings' } },
      { provide: EventBusService, useValue: shell },
    ],
  });
  return { messages, told, navigation: TestBed.inject(ShellNavigationService) };
}

test('a page that the user chose while the app was starting opens after the first one', async () => {
  const { messages, navigation } = setUp();
  messages.next({ action: EventBusAction.NavigateInternally, data: { direction: 'forward', menu: { url: '/?x' } } });

  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('a page that is requested while a form is open opens once the form has closed', async () => {
  const { messages, told, navigation } = setUp();
  const question = openOverlay(false);
  const menu = openOverlay();
  navigation.start(() => told.push('open page'));
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  const choose = () => messages.next({ data: { direction: 'forward', menu: { url: '/?x' } } });

  choose();
  await vi.waitFor(() => expect(told).toEqual(['open page']), 2000);
  expect([menu.isConnected, question.isConnected, router.url]).toEqual([false, true, '/home']);
  question.remove();
  choose();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test.each([
  ['can’t be had', { loadComponent: () => Promise.reject(new Error('offline')) }],
  ['leads back to the one that is open', { canActivate: [() => inject(Router).parseUrl('/home')], children: [] }],
])('the shell hears of a page that %s, and does not load the app anew', async (_, settings) => {
  const { messages, told, navigation } = setUp();
  const router = TestBed.inject(Router);
  router.resetConfig([
    { path: 'home', component: EmptyPage },
    { path: 'settings', ...settings },
  ]);
  navigation.start(() => told.push('open page'));
  await router.navigateByUrl('/home');
  messages.next({ action: EventBusAction.NavigateInternally, data: { direction: 'forward', menu: { url: '/?x' } } });
  await vi.waitFor(() => expect(told).toEqual(['open page']));
  expect(router.url).toBe('/home');
});

test('the back key closes the form on top and leaves the page under it open', async () => {
  const { messages, told, navigation } = setUp();
  const question = openOverlay(false);
  const form = openOverlay(false);
  form.innerHTML = '<ion-header><ion-buttons slot="start"><button></button></ion-buttons></ion-header>';
  form.querySelector('button')!.onclick = () => form.remove();
  const menu = openOverlay();
  openOverlay().dispatchEvent(new Event('ionModalWillDismiss', { bubbles: true }));
  navigation.start(() => told.push('open page'));
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  const data = { direction: 'back', menu: { url: '/?x' } };
  const goBack = () => messages.next({ action: EventBusAction.NavigateInternally, data });

  goBack();
  await vi.waitFor(() => expect(told).toEqual([data, 'open page']));
  expect([menu.isConnected, form.isConnected]).toEqual([false, true]);
  goBack();
  await vi.waitFor(() => expect(form.isConnected).toBe(false));
  goBack();
  await vi.waitFor(() => expect(told).toHaveLength(6));
  expect([question.isConnected, router.url]).toEqual([true, '/home']);

  question.remove();
  goBack();
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('the back key opens a page’s own parent, if it has one', async () => {
  const { messages, told, navigation } = setUp();
  const page = document.body.appendChild(document.createElement('div'));
  onTestFinished(() => page.remove());
  page.className = 'ion-page';
  page.innerHTML = '<wr2-page data-has-parent="true"><zuv-nav-header></zuv-nav-header></wr2-page>';
  page.addEventListener('zuvNavBackButtonSelected', () => told.push('parent'), { capture: true });
  navigation.start(() => told.push('open page'));
  await TestBed.inject(Router).navigateByUrl('/home');

  messages.next({ data: { direction: 'back', menu: { url: '/?x' } } });
  await vi.waitFor(() => expect(told).toContain('parent'));
  expect(TestBed.inject(Router).url).toBe('/home');
});

test('the back key closes a preview and returns to the form under it', async () => {
  const { messages, navigation } = setUp();
  const pressed: (string | null)[] = [];
  const form = openOverlay(false);
  const bar = (button: string) =>
    `<ion-header><ion-buttons slot="start"><button>${button}</button></ion-buttons></ion-header>`;
  form.innerHTML = `<pla-form inert>${bar('Close')}</pla-form><section>${bar('Back to the form')}</section>`;
  form.addEventListener('click', ({ target }) => pressed.push((target as HTMLElement).textContent));
  navigation.start(() => undefined);
  await TestBed.inject(Router).navigateByUrl('/home');
  messages.next({ data: { direction: 'back', menu: { url: '/?x' } } });
  await vi.waitFor(() => expect(pressed).toEqual(['Back to the form']));
});
