/*
 * Removes two overlays one after the other, and expects `aria-hidden` to stay on the page while
 * the modal remains and to go with the last one.
 */
import { giveBackRootAfterOverlays } from './root-after-overlays';

afterEach(() => vi.useRealTimers());

test('screen readers can read the page again after the last overlay was closed', () => {
  vi.useFakeTimers();
  // A document of its own keeps the listeners off the one that other tests use.
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = `<ion-app>
    <zuv-tembra-shell><ion-router-outlet aria-hidden="true"></ion-router-outlet></zuv-tembra-shell>
    <ion-modal></ion-modal><ion-alert></ion-alert>
  </ion-app>`;
  giveBackRootAfterOverlays(page);
  const isHiddenAfter = (overlay: string, event: string) => {
    page.dispatchEvent(new Event(event));
    page.querySelector(overlay)!.remove();
    vi.runAllTimers();
    return page.querySelector('ion-router-outlet')!.hasAttribute('aria-hidden');
  };

  expect(isHiddenAfter('ion-alert', 'ionAlertDidDismiss')).toBe(true);
  expect(isHiddenAfter('ion-modal', 'ionModalDidDismiss')).toBe(false);
});
