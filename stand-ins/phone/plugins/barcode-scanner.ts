/*
 * Lets a page scan a code without a real camera. The page's call goes to the service, which
 * answers with a text set beforehand or typed in by the user.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'BarcodeScanner';

export function installBarcodeScanner({ window, exec }: PluginPage): void {
  window.cordova!.plugins.barcodeScanner = {
    scan: (succeed, fail, options) => exec(succeed, fail, SERVICE, 'scan', [options]),
  };
}

export const barcodeScanner: PluginService = {
  /** Returns the text from the phone's controls. If there is none, asks the user. */
  async scan([options], { phone }) {
    const { formats = 'QR_CODE', prompt = '' } = (options ?? {}) as { formats?: string; prompt?: string };
    const text =
      phone.settings.scannedText ||
      (await phone.screen.ask({
        title: 'Scan a code',
        message: prompt || 'Which text does the code in front of the camera hold?',
        input: 'Text of the code',
        buttons: { scan: 'Scan', cancel: 'Cancel' },
      }));
    // Only null counts as cancelled, so an empty text is still a scan. The reported format is the
    // first requested one: "QR_CODE,EAN_13" gives "QR_CODE".
    return text === null
      ? { text: '', format: '', cancelled: true }
      : { text, format: formats.split(',')[0], cancelled: false };
  },
};
