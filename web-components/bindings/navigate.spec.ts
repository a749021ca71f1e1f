/*
 * Checks that the directive passes an entry to the router only when it has a router link. A mock
 * stands in for the router and records the calls.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ZuvNavigateDirective } from './navigate.directive';

@Component({ imports: [ZuvNavigateDirective], template: '<nav zuvNavigate></nav>' })
class Menu {}

test('only an entry with a page of the app is opened in the app', () => {
  const navigateByUrl = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: Router, useValue: { navigateByUrl } }] });
  const menu = TestBed.createComponent(Menu).nativeElement.firstElementChild as HTMLElement;
  for (const detail of [
    {},
    { attributes: { href: 'https://help.example' } },
    { attributes: { routerLink: '/inbox?a=1' } },
  ]) {
    // This event doesn't bubble, so it must be dispatched on the directive's own element.
    menu.dispatchEvent(new CustomEvent('zuvMenuItemWithLinkClicked', { detail }));
  }
  expect(navigateByUrl.mock.calls).toEqual([['/inbox?a=1']]);
});
