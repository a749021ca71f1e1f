/*
 * Brings a news file from the server to the user. A public method has NewsInformationService load
 * the file and then waits for the store's record of that load; the finished file is written to the
 * cache directory and opened by a plug-in, or handed to the browser's saver. Failures go back to
 * the store through the callbacks of a FileKind, so one path serves attachments and embedded files
 * alike. A flag shared by the whole service admits one file at a time to the stage after loading.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FileSaverService, FileSystemService } from '@frame/storage';
import type { FileFailure, PhoneDirectory, PhoneFile, PhoneFileWriter, PhoneWindow } from '@plugins/phone-plugins';
import { filter, map, take, type Observable } from 'rxjs';
import type { NewsInfoItem } from './news-api';
import { NewsInformationService } from './news-information.service';
import type { DownloadedFile, FileReference } from './news-model';

/** The file plug-in passes each write through the bridge as one message. */
const SLICE_SIZE = 104_448;

/** What differs between attachments and embedded files: their name in errors, and where those are recorded. */
interface FileKind {
  name: 'attachment' | 'embedded file';
  reference: FileReference;
  downloadFailed(error: Error): void;
  storageFailed(error: Error): void;
  previewFailed(error: Error): void;
}

/**
 * A rejection can carry any value, but the callbacks expect an Error; anything else is kept as the
 * message text.
 */
const asError = (failure: unknown) => (failure instanceof Error ? failure : new Error(String(failure)));
const describe = ({ code, message }: FileFailure) => `FileError: { code: ${code}, message: ${message} }`;

/** Opens the files of news items: on the phone in a preview, in a browser as a download. */
@Injectable({ providedIn: 'root' })
export class NewsInformationDownloadService {
  private readonly newsInformationService = inject(NewsInformationService);
  private readonly logger = inject(LoggerService);
  private readonly deviceDetailsService = inject(DeviceDetailsService);
  private readonly fileSaver = inject(FileSaverService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  /** The directory that is emptied at sign-out. */
  private readonly fileCachePath = inject(FileSystemService).cacheDirectory;
  /** While this is true, other files that finish downloading are ignored. */
  private isDownloadingFile = false;

  downloadAttachment(item: NewsInfoItem): void {
    this.newsInformationService.loadContentAttachment(item);
    // The wait ends at the first record that isn't loading. Starting it in a later task gives the
    // dispatch above time to mark the record; otherwise the result of an earlier load, or a
    // missing record, could end the wait at once.
    setTimeout(() => this.waitAndDownloadFile(this.attachment(item.contentId)));
  }

  downloadEmbeddedFile(contentId: string, fileId: string, isQuiet = false, filename = ''): void {
    this.newsInformationService.loadContentEmbeddedFile(contentId, fileId, isQuiet, filename);
    // The reference needs the same number that loadContentEmbeddedFile dispatches, or the wait
    // would look for a different file: "42" becomes 42 in both places.
    setTimeout(() => this.waitAndDownloadFile(this.embeddedFile(parseInt(contentId, 10), fileId)));
  }

  /**
   * Binds the content id into the callbacks, so that the later stages can report a failure without
   * knowing which kind of file they handle.
   */
  private attachment(contentId: number): FileKind {
    const news = this.newsInformationService;
    return {
      name: 'attachment',
      reference: { contentId },
      downloadFailed: error => news.setContentAttachmentDownloadError(contentId, error),
      storageFailed: error => news.setContentfileStorageError(contentId, error),
      previewFailed: error => news.setContentAttachmentFileSupportError(contentId, error),
    };
  }

  private embeddedFile(contentId: number, fileId: string): FileKind {
    const news = this.newsInformationService;
    return {
      name: 'embedded file',
      reference: { contentId, fileId },
      downloadFailed: error => news.setContentEmbeddedFileDownloadError(contentId, fileId, error),
      storageFailed: error => news.setContentEmbeddedFileStorageError(contentId, fileId, error),
      previewFailed: error => news.setContentEmbeddedFileSupportError(contentId, fileId, error),
    };
  }

  private waitAndDownloadFile(kind: FileKind): void {
    this.waitForFile(kind.reference).subscribe(record => {
      // The wait has already ended with its first result, so a file turned away here isn't offered
      // again; the user has to request it anew.
      if (this.isDownloadingFile) return;
      this.isDownloadingFile = true;
      // The flag is cleared however the opening ends, since leaving it set would block all later
      // files.
      void this.open(kind, record).finally(() => (this.isDownloadingFile = false));
    });
  }

  /** Completes without a value if the download was cancelled, or failed, which the store has recorded. */
  private waitForFile(reference: FileReference): Observable<DownloadedFile> {
    // The first filter passes a finished record and a missing one, and take(1) settles on
    // whichever comes first. The last filter then drops a result without a file, so the subscriber
    // isn't called for it.
    return this.newsInformationService.fileLoad(reference).pipe(
      filter(load => !load?.loading),
      take(1),
      map(load => load?.file),
      filter(Boolean),
    );
  }

  private async open(kind: FileKind, record: DownloadedFile): Promise<void> {
    try {
      const blob = new Blob([record.data], { type: record.contentType });
      if (this.deviceDetailsService.isCordova()) await this.cacheAndPreviewFileOnMobile(kind, record, blob);
      else this.fileSaver.download(record.fileName, blob);
    } catch (failure) {
      // Receives what isn't handled further down, such as a cache directory that can't be resolved
      // or a saver that throws. Storage and preview failures are recorded where they occur and
      // don't get here.
      kind.downloadFailed(asError(failure));
    }
  }

  private async cacheAndPreviewFileOnMobile(kind: FileKind, record: DownloadedFile, blob: Blob): Promise<void> {
    const directory = await this.resolveCacheDirectory();
    // The handler records the failure and returns nothing, so file is then undefined and the
    // preview is skipped.
    const file = await this.cacheFileToDevice(kind, directory, record, blob).catch((error: Error) =>
      kind.storageFailed(error),
    );
    if (!file) return;
    try {
      // The plug-in reports through callbacks, which the promise makes awaitable. If the plug-in
      // isn't there, the call throws inside the promise and ends in the same catch as a refused
      // file.
      await new Promise<void>((success, error) =>
        this.page.cordova!.plugins!.fileOpener2!.open(file.toURL(), record.contentType, { success, error }),
      );
    } catch {
      const error = new Error(
        `ContentId: ${kind.reference.contentId}, FileName: ${record.fileName}, FileUrl: ${file.toURL()}`,
      );
      this.logger.warn(`Error opening ${kind.name === 'attachment' ? 'attachment file' : kind.name} preview.`, {
        error,
      });
      kind.previewFailed(error);
    }
  }

  private async resolveCacheDirectory(): Promise<PhoneDirectory> {
    const path = await this.fileCachePath;
    return new Promise((found, failed) =>
      this.page.resolveLocalFileSystemURL!(
        path,
        entry => found(entry as PhoneDirectory),
        failure => failed(new Error(`Unable to resolve file system URL. ${describe(failure)}`)),
      ),
    );
  }

  /**
   * Creates the file or reuses one of the same name, empties it and writes the blob in slices,
   * each step waiting for the one before. A failed step rejects with a message that names the step
   * and the file, and the caller records it as a storage error.
   */
  private async cacheFileToDevice(
    kind: FileKind,
    directory: PhoneDirectory,
    { fileName }: DownloadedFile,
    blob: Blob,
  ): Promise<PhoneFile> {
    const subject = `news & info ${kind.name} with ContentId: ${kind.reference.contentId}, FileName: ${fileName}.`;
    const file = await new Promise<PhoneFile>((found, failed) => {
      // Serves the plug-in's failures and the name check below, so both give the same kind of
      // error. The check refuses "a/b.pdf", ".." and an empty name, but accepts "a..b.pdf".
      const refuse = (failure: FileFailure) =>
        failed(new Error(`Error getting or creating file for ${subject} ${describe(failure)}`));
      // The name comes from the server and must not point outside the directory.
      if (/[/\\]|^\.{0,2}$/.test(fileName)) refuse({ code: 5, message: 'Not a file name' });
      else directory.getFile(fileName, { create: true }, found, refuse);
    });
    const writer = await new Promise<PhoneFileWriter>((made, failed) =>
      file.createWriter(made, failure =>
        failed(new Error(`Error creating FileWriter for ${subject} ${describe(failure)}`)),
      ),
    );
    // Wraps one writer operation in a promise. The handlers are replaced for each operation and
    // must be in place before it starts, so operations can't overlap.
    const finished = (start: () => void) =>
      new Promise<void>((done, failed) => {
        // The writer also signals the end after an error, but onerror comes first and a promise
        // settles once, so the failure wins.
        writer.onwriteend = done;
        writer.onerror = () => failed(new Error(`Unable to write file for ${subject} FileUrl: ${file.toURL()}`));
        start();
      });

    // Without this, a shorter file would keep the tail of a longer one stored under the same name.
    await finished(() => writer.truncate(0));
    // For 250,000 bytes the slices start at 0, 104,448 and 208,896; the next offset, 313,344, is
    // past the size and ends the loop. The body runs before the test, so an empty blob still gets
    // one empty write.
    let offset = 0;
    do await finished(() => writer.write(blob.slice(offset, offset + SLICE_SIZE)));
    while ((offset += SLICE_SIZE) < blob.size);
    return file;
  }
}
