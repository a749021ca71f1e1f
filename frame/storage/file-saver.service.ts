import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { FileSystemService } from './file-system.service';

/** When the temporary address can be released, in milliseconds: the browser has started the download by then. */
const DOWNLOAD_TIME = 60_000;

/** Saves a file for the user. On a phone, it opens in an app that they choose; a browser downloads it. */
@Injectable({ providedIn: 'root' })
export class FileSaverService {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly files = inject(FileSystemService);

  /**
   * @param fileName includes its extension
   * @returns whether a window now lies over the app
   */
  async save(fileName: string, content: Blob): Promise<boolean> {
    const opener = this.page.cordova?.plugins?.fileOpener2;
    if (!opener) {
      this.download(fileName, content);
      return false;
    }
    const { url } = await this.files.saveBlob(fileName, content);
    await new Promise((success, error) => opener.open(url, content.type, { success, error }));
    return true;
  }

  download(fileName: string, content: Blob): void {
    const href = URL.createObjectURL(content);
    Object.assign(this.page.document.createElement('a'), { href, download: fileName }).click();
    setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_TIME);
  }
}
