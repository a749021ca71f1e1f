/*
 * Drives `injectAnswer` with Subjects in place of requests, so that each test decides when an
 * answer or an error arrives. The first test changes the key, the second reloads without one.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Subject } from 'rxjs';
import { injectAnswer } from './inject-answer';

test('an answer for another key is never shown, even if the next request fails', () => {
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const week = signal('this week');
  const requests: Record<string, Subject<string>> = {};
  const hours = TestBed.runInInjectionContext(() => injectAnswer(key => (requests[key] = new Subject<string>()), week));
  // The effect that sends the request runs in this tick. Before it, `requests` is still empty.
  TestBed.tick();
  requests['this week'].next('40 h');
  expect(hours.value()).toBe('40 h');

  week.set('next week');
  TestBed.tick();
  expect([hours.value(), hours.loading()]).toEqual([undefined, true]);
  week.set('last week');
  TestBed.tick();
  // The switch to 'last week' has unsubscribed from this request, so '8 h' goes nowhere.
  requests['next week'].next('8 h');
  requests['last week'].error(new Error('503'));
  expect([hours.value(), hours.loading()]).toEqual([undefined, false]);
  hours.reload();
  requests['last week'].next('32 h');
  expect(hours.value()).toBe('32 h');
});

// The reload keeps '40 h' while it is loading. The error then decides: 403 clears the value, 503
// leaves it.
test.each([
  [503, '40 h'],
  [403, undefined],
])('after HTTP %i for a reload, the value is %s', (status, value) => {
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  let request = new Subject<string>();
  const hours = TestBed.runInInjectionContext(() => injectAnswer(() => (request = new Subject<string>())));
  TestBed.tick();
  request.next('40 h');
  hours.reload();
  request.error(new HttpErrorResponse({ status }));
  expect(hours.value()).toBe(value);
});
