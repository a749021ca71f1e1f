/*
 * Turns the callbacks of the phone's file plug-in into promises, in order to empty the app's cache
 * directory and to write files into it. The address of the directory is looked up once, when the
 * service is created, and both operations wait for it. Saving is a fixed chain: resolve the
 * directory, get or create the file, get its writer, truncate, write. A failure while saving is
 * logged and passed on to the caller, whereas a failed removal of a single entry is only logged.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { Platform } from '@ionic/angular/platform';
import type {
  FileFailure,
  PhoneDirectory,
  PhoneEntry,
  PhoneFile,
  PhoneFileWriter,
  PhoneWindow,
} from '@plugins/phone-plugins';

interface SavedFile {
  url: string;
  /** The file plug-in's own address of the file. */
  internalUrl: string;
  /** The path within the file system. */
  fullPath: string;
}

/** The app's cache directory on the phone. In a browser, clearing does nothing and saving fails. */
@Injectable({ providedIn: 'root' })
export class FileSystemService {
  private readonly platform = inject(Platform);
  private readonly device = inject(DeviceDetailsService);
  private readonly logger = inject(LoggerService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  /**
   * Must stay below the injected fields: initialisers run in order, and `configureDirectories`
   * reads `platform` at once.
   */
  readonly cacheDirectory: Promise<string> = this.configureDirectories();

  /** Resolves when the removal of all entries has started. Rejects if the directory can't be read. */
  async lumenoClearCacheDirectory(): Promise<void> {
    await this.platform.ready();
    if (!this.device.isCordova()) return;
    const directory = await this.resolveDirectory(await this.cacheDirectory);
    const entries = await new Promise<PhoneEntry[]>((listed, failed) =>
      directory.createReader().readEntries(listed, failed),
    ).catch((error: FileFailure) => {
      this.logger.debug('Failed to clear cache.', {
        error: this.getError(directory, error),
      });
      throw error;
    });
    // Nothing is awaited here. Each removal has its own callbacks, so one failure doesn't stop the
    // others.
    for (const entry of entries) this.startRemoval(entry);
  }

  /** The same without waiting. Never fails. */
  clearCacheDirectory(): void {
    // Without the catch, a failure would surface as an unhandled rejection.
    this.lumenoClearCacheDirectory().catch(() => undefined);
  }

  /** Writes a file to the cache directory, and replaces any with the same name. */
  async saveBlob(fileName: string, blob: Blob): Promise<SavedFile> {
    try {
      await this.platform.ready();
      if (!this.device.isCordova()) throw new Error('FileSystemService: saving a file works only on the device.');
      // Comes before any access to the directory, because `getFile` takes a path: "../pay.pdf"
      // would lead out of the cache. A name like "a..b" is allowed, since only the whole names "."
      // and ".." are special.
      if (/[/\\]/.test(fileName) || ['', '.', '..'].includes(fileName)) {
        throw new Error(`FileSystemService: "${fileName}" is not the name of a file in the cache directory.`);
      }
      const directory = await this.resolveDirectory(await this.cacheDirectory);
      const file = await this.getFileEntry(directory, fileName);
      await this.writeBlob(await this.getFileWriter(file), blob);
      this.logger.info(`FileSystemService: successfully saved file "${file.toURL()}"`);
      return { url: file.toURL(), internalUrl: file.toInternalURL(), fullPath: file.fullPath };
    } catch (error) {
      // Also logs the errors thrown above, such as a refused name.
      this.logger.warn('FileSystemService: error saving file', { error });
      throw error;
    }
  }

  private startRemoval(entry: PhoneEntry): void {
    // Takes the message first and the plug-in's error later, so the result can be passed as a
    // failure callback.
    const report = (message: string) => (error: FileFailure) =>
      this.logger.debug(message, { error: this.getError(entry, error) });
    const removed = () => undefined;
    // `remove` fails for a folder that still has content, so folders need the recursive call.
    if (entry.isDirectory) (entry as PhoneDirectory).removeRecursively(removed, report('Failed to remove directory.'));
    else entry.remove(removed, report('Failed to remove file.'));
  }

  private resolveDirectory(address: string): Promise<PhoneDirectory> {
    // The cast isn't checked at run time, so the address has to be that of a directory.
    return new Promise((found, failed) =>
      this.page.resolveLocalFileSystemURL!(address, entry => found(entry as PhoneDirectory), failed),
    );
  }

  private async getFileEntry(directory: PhoneDirectory, fileName: string): Promise<PhoneFile> {
    try {
      // `create` also opens a file that exists and leaves its content alone, which is why
      // `writeBlob` has to truncate.
      const entry = await new Promise<PhoneFile>((found, failed) =>
        directory.getFile(fileName, { create: true }, found, failed),
      );
      this.logger.debug('FileSystemService: obtained fileEntry');
      return entry;
    } catch (error) {
      const { code, message } = error as FileFailure;
      this.logger.info(`FileSystemService: error ${code} getting file: "${message}"`);
      throw error;
    }
  }

  private async getFileWriter(file: PhoneFile): Promise<PhoneFileWriter> {
    try {
      const writer = await new Promise<PhoneFileWriter>((made, failed) => file.createWriter(made, failed));
      this.logger.debug('FileSystemService: created writer');
      return writer;
    } catch (error) {
      const { code, message } = error as FileFailure;
      this.logger.info(`FileSystemService: error ${code} creating file writer: "${message}"`);
      throw error;
    }
  }

  private async writeBlob(writer: PhoneFileWriter, blob: Blob): Promise<void> {
    // Sets the handlers before the work starts, so that no event is missed, and replaces those of
    // the step before. If an error is followed by `onwriteend`, the promise stays rejected,
    // because only its first outcome counts.
    const finished = (start: () => void) =>
      new Promise<void>((resolve, reject) => {
        writer.onwriteend = () => resolve();
        writer.onerror = reject;
        start();
      });
    try {
      // Truncate first, otherwise the end of a longer file would stay.
      await finished(() => writer.truncate(0));
      // Has to wait for the truncation: a writer refuses a new operation while another is running.
      await finished(() => writer.write(blob));
      this.logger.debug('FileSystemService: blob write ended');
    } catch (error) {
      this.logger.info('FileSystemService: blob write error', { context: error });
      throw error;
    }
  }

  private getError(entry: PhoneEntry, { code, message }: FileFailure): string {
    return `path: '${entry.toURL()}', code: ${code}, message: '${message}'`;
  }

  private async configureDirectories(): Promise<string> {
    try {
      await this.platform.ready();
    } catch {
      return '';
    }
    // Read only after `ready()`, because Cordova's plug-ins are available from then on.
    const directories = this.page.cordova?.file;
    if (this.device.isAndroid()) return directories?.externalCacheDirectory ?? '';
    if (this.device.isIOS()) return directories?.cacheDirectory ?? '';
    return '';
  }
}
