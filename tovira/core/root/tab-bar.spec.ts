import { openPage } from '@tovira/testing';
import * as area from '../home/home.area';
import { AppShellModalDetected, AppShellModalsClosed } from '../state/app.actions';

test('a tab bar that comes back after a modal marks the page that is still open', async () => {
  const app = await openPage('home', { area });
  const openTab = () => document.querySelector('pla-tab-bar [aria-current=page]')?.textContent?.trim();
  await expect.poll(openTab).toBe('Home');
  app.store.dispatch(AppShellModalDetected({ isLightColored: false }));
  await expect.poll(() => document.querySelector('pla-tab-bar')).toBeNull();
  app.store.dispatch(AppShellModalsClosed());
  await expect.poll(openTab).toBe('Home');
});
