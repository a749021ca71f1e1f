/*
 * Shows what a page wants to share in a dialog and reports whether the user went through with it.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'SocialSharing';

export function installSharing({ window, exec }: PluginPage): void {
  window.plugins!.socialsharing = {
    shareWithOptions: (options, succeed, fail) => exec(succeed, fail, SERVICE, 'share', [options]),
  };
}

export const sharing: PluginService = {
  async share([options], { phone }) {
    const { message, files = [] } = (options ?? {}) as { message?: string; files?: string[] };
    // A file given as 'df:plan.pdf;…' is listed as 'plan.pdf'; one without that prefix is listed
    // by its whole text.
    const names = files.map(file => /^df:([^;]*);/.exec(file)?.[1] ?? file);
    const choice = await phone.screen.ask({
      title: 'Share',
      message: [message, ...names].filter(Boolean).join('\n'),
      buttons: { share: 'Share', cancel: 'Cancel' },
    });
    return { completed: choice === 'share', app: choice === 'share' ? 'mail' : '' };
  },
};
