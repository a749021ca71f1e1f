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

test('a page that the user chose while the app was starting opens after the first one', async () => {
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
  const navigation = TestBed.inject(ShellNavigationService);
  messages.next({ action: EventBusAction.NavigateInternally, data: { direction: 'forward', menu: { url: '/?x' } } });

  navigation.start(() => undefined);
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/home');
  await vi.waitFor(() => expect(router.url).toBe('/settings'));
});
