import { barcodeScanner } from './barcode-scanner';
import type { PluginService } from './plug-in';

const CACHE = 'messaging.cache.';

/** What of the messaging product's plug-in a phone without its app can do. Every other action fails. */
export const messaging: PluginService = {
  getCache: ([key], { phone }) => JSON.parse(phone.storage.get(CACHE + String(key)) ?? 'null') as unknown,
  setCache: ([key, data], { phone }) => phone.storage.set(CACHE + String(key), JSON.stringify(data)),
  networkStatus: (_, { phone }) => ({ online: phone.settings.online }),
  readQRcode: barcodeScanner['scan']!,
  readBarcode: barcodeScanner['scan']!,
};
