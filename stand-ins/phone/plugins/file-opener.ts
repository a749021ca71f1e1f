/*
 * Shows a stored file in the phone's browser. The service reads the content straight from the file
 * service and gives it a temporary address with the requested type.
 */
import { fileService } from './files';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'FileOpener2';

export function installFileOpener({ window, exec }: PluginPage): void {
  window.cordova!.plugins.fileOpener2 = {
    open: (file, type, { success, error }) => exec(success, error, SERVICE, 'open', [file, type]),
  };
}

export const fileOpener: PluginService = {
  async open([file, type], call) {
    const content = fileService['read']!([file], call) as Blob | undefined;
    if (!content) throw new PluginFailure({ status: 9, message: 'File not found' });
    const address = URL.createObjectURL(new Blob([content], { type: String(type) }));
    // Not awaited, so the page's call succeeds while the file is still on show. The address must
    // stay valid until `browse` settles.
    void call.phone.screen.browse(address, 'File').finally(() => URL.revokeObjectURL(address));
  },
};
