/*
 * Runs the real slice, service and prompt against a faked phone, with a small clock component that
 * shows either the prompt or its own text. The fakes look at the shared `phone` object on each
 * call, so a test changes the phone by assigning to that object, and the service notices at its
 * next read. The fakes are in place before the component is created, because its watch starts
 * reading the settings by itself.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { startApp } from '@tovira/testing';
import { afterEach, expect, test, vi } from 'vitest';
import * as area from '../time.area';
import { selectCoordinates } from './geolocation.slice';
import { RequireLocationComponent } from './require-location.component';
import { watchLocation } from './watch-location';

@Component({
  imports: [RequireLocationComponent],
  template: `@if (isRequired()) {
      <pla-require-location forFeature="Time clock" />
    } @else {
      Clock in
    }`,
})
class ClockComponent {
  /**
   * A field initializer, because `watchLocation` calls `inject` and `effect` and needs the
   * injection context.
   */
  readonly isRequired = watchLocation();
}

/**
 * A phone that meets every requirement. A test names only what differs from it.
 */
const IN_ORDER = { isOn: true, status: 'GRANTED', mode: 'high_accuracy', hasSignal: true };

async function openClock(differences: Partial<typeof IN_ORDER>) {
  const app = await startApp({ area });
  const phone = { ...IN_ORDER, ...differences };
  const diagnostic = {
    isLocationEnabled: (tell: (isOn: boolean) => void) => tell(phone.isOn),
    getLocationAuthorizationStatus: (tell: (status: string) => void) => tell(phone.status),
    getLocationMode: (tell: (mode: string) => void) => tell(phone.mode),
    // Granting also changes `phone.status`, so the read that follows a request reports GRANTED.
    requestLocationAuthorization: (tell: (status: string) => void) => tell((phone.status = 'GRANTED')),
  };
  const geolocation = {
    watchPosition: vi.fn((tell: (position: object) => void, fail: () => void) =>
      phone.hasSignal ? tell({ coords: { latitude: 47.1, longitude: -122.3 } }) : fail(),
    ),
    clearWatch: vi.fn(),
  };
  vi.stubGlobal('cordova', { plugins: { diagnostic } });
  // Configurable, so that `afterEach` can delete the property again.
  Object.defineProperty(navigator, 'geolocation', { value: geolocation, configurable: true });
  const fixture = TestBed.createComponent(ClockComponent);
  const element = fixture.nativeElement as HTMLElement;
  return {
    phone,
    geolocation,
    fixture,
    coordinates: app.store.selectSignal(selectCoordinates),
    // Polls, because the settings arrive through promises and the text changes only after them.
    shows: (text: string) => expect.poll(() => element.textContent).toContain(text),
    press: () => element.querySelector('zuv-button')!.dispatchEvent(new CustomEvent('zuvMenuTrigger')),
  };
}

afterEach(() => {
  vi.unstubAllGlobals();
  Reflect.deleteProperty(navigator, 'geolocation');
});

// The rows with two unmet requirements check the order: with the services off and the permission
// denied, the services are named first. `denied_always` matches neither pattern in `permissionOf`
// and so counts as denied.
test.each([
  [{ isOn: false, status: 'DENIED' }, 'Location services are off'],
  [{ status: 'NOT_REQUESTED' }, 'Share my Location'],
  [{ status: 'DENIED', mode: 'battery_saving' }, 'Open settings'],
  [{ mode: 'battery_saving' }, 'High Accuracy'],
  [{ status: 'not_determined' }, 'Share my Location'],
  [{ status: 'denied_always' }, 'Open settings'],
])('with %o the prompt names the first unmet requirement, and no position is requested', async (phone, text) => {
  const clock = await openClock(phone);
  await clock.shows(text);
  // Checked after the text has appeared: by then the settings have been read, so a request would
  // already have been made.
  expect(clock.geolocation.watchPosition).not.toHaveBeenCalled();
});

test.each(['authorized', 'authorized_when_in_use'])(
  'the status %s of newer phones allows the position',
  async status => {
    const clock = await openClock({ status });
    await clock.shows('Clock in');
    expect(clock.coordinates()).toEqual({ latitude: 47.1, longitude: -122.3 });
  },
);

test('after granting permission and retrying, the position is known until the screen closes', async () => {
  const clock = await openClock({ status: 'NOT_REQUESTED', hasSignal: false });
  await clock.shows('to use the Time clock.');
  clock.press();
  await clock.shows('Unable to retrieve your location.');
  // A signal alone changes nothing: the settings are the same as before, so the watch isn't
  // restarted until the second press.
  clock.phone.hasSignal = true;
  clock.press();
  await clock.shows('Clock in');
  expect(clock.coordinates()).toEqual({ latitude: 47.1, longitude: -122.3 });
  // Destroying the component removes the last subscriber of `watch$`, whose teardown clears the
  // position synchronously. That is why the next line needn't poll.
  clock.fixture.destroy();
  expect(clock.coordinates()).toEqual({ latitude: null, longitude: null });
});
