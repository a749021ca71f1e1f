import { barcodeScanner } from './barcode-scanner';
import type { PluginService } from './plug-in';

const CACHE = 'messaging.cache.';

/** The actions of the messaging product's plug-in that work on a phone without its app. All others fail. */
export const messaging: PluginService = {
  getCache: ([key], { phone }) => JSON.parse(phone.storage.get(CACHE + String(key)) ?? 'null') as unknown,
  setCache: ([key, data], { phone }) => phone.storage.set(CACHE + String(key), JSON.stringify(data)),
  networkStatus: (_, { phone }) => ({ online: phone.settings.online }),
  readQRcode: barcodeScanner['scan']!,
  readBarcode: barcodeScanner['scan']!,
};
