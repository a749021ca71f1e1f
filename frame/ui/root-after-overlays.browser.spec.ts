import { giveBackRootAfterOverlays } from './root-after-overlays';

test('the page is out of reach below overlays, and is given back after the last one was closed', async () => {
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = `<ion-app>
    <zuv-tembra-shell><ion-router-outlet></ion-router-outlet></zuv-tembra-shell>
    <ion-modal></ion-modal><ion-alert></ion-alert>
  </ion-app>`;
  giveBackRootAfterOverlays(page);
  const root = page.querySelector('ion-router-outlet')!;
  const attributesWithout = async (overlay: string) => {
    page.querySelector(overlay)!.remove();
    await Promise.resolve();
    return root.getAttributeNames();
  };

  // As Ionic does when it opens an overlay.
  root.setAttribute('aria-hidden', 'true');
  await Promise.resolve();
  expect(await attributesWithout('ion-alert')).toEqual(['aria-hidden', 'inert']);
  expect(await attributesWithout('ion-modal')).toEqual([]);
});
