/*
 * Clears the cookies of several hosts with one call from the page. The service first asks the
 * page's own server, whose answer lists the origins that must then be asked one by one.
 */
import { CLEAR_COOKIES_PATH } from '../server-hooks';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'Cookies';

export function installCookies({ window, exec }: PluginPage): void {
  window.cookies = { clear: (succeed, fail) => exec(succeed, fail, SERVICE, 'clear') };
}

export const cookies = {
  /** Only a server can delete `HttpOnly` cookies. */
  async clear() {
    const answer = await fetch(CLEAR_COOKIES_PATH, { method: 'POST' });
    if (!answer.ok) throw new PluginFailure(`The server answered ${answer.status}.`);
    // Each host can delete only its own cookies.
    const origins = (await answer.json()) as string[];
    // Requests to other origins leave cookies out unless credentials are included.
    await Promise.all(
      origins.map(origin => fetch(origin + CLEAR_COOKIES_PATH, { method: 'POST', credentials: 'include' })),
    );
  },
} satisfies PluginService;
