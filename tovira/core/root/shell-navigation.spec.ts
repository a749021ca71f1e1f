import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { pageWindow } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { Subject } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';
import { ShellNavigationService } from './shell-navigation.service';

@Component({ template: '' })
class EmptyPage {}

function setUp() {
  const messages = new Subject<unknown>();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'home', component: EmptyPage },
        { path: 'settings', component: EmptyPage },
      ]),
      { provide: pageWindow, useValue: window },
      { provide: NavController, useValue: { setDirection: () => undefined } },
      { provide: InPageRedirectGuard, useValue: { targetOf: () => '/settings' } },
      { provide: EventBusService, useValue: { fromMessage: () => messages } },
    ],
  });
  return { messages, navigation: TestBed.inject(ShellNavigationService) };
}

test('a page that the user chose while the app was starting opens after the first one', async () => {
  const { messages, navigation } = setUp();
  messages.next({ action: EventBusAction.NavigateInternally, data: { direction: 'forward', menu: { url: '/?x' } } });

  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});

test('going back closes the forms of the page, but not a dialog that insists on an answer', async () => {
  const { messages, navigation } = setUp();
  const [form, question] = [true, false].map(backdropDismiss => {
    const modal: HTMLElement = Object.defineProperties(document.createElement('ion-modal'), {
      backdropDismiss: { value: backdropDismiss },
      dismiss: { value: () => modal.remove() },
    });
    onTestFinished(() => modal.remove());
    return document.body.appendChild(modal);
  });
  navigation.start(() => undefined);
  await TestBed.inject(Router).navigateByUrl('/home');

  messages.next({ action: EventBusAction.NavigateInternally, data: { direction: 'back', menu: { url: '/?x' } } });
  await vi.waitFor(() => expect([form.isConnected, question.isConnected]).toEqual([false, true]));
});
