import { InjectionToken } from '@angular/core';

/** Where an item's actions are shown. */
export enum NewsInfoActionType {
  NAVHEADER = 'NAVBAR',
  DETAIL = 'DETAIL',
  LISTITEM = 'LISTITEM',
}

export enum NewsInfoFileErrorType {
  downloadError = 'downloadError',
  storageError = 'storageError',
  fileSupportError = 'fileSupportError',
}

export interface DownloadedFile {
  data: Blob;
  contentType: string;
  fileName: string;
}

export interface NewsDownload {
  itemId: number;
  filename: string;
}

/** An item's attachment, or with `fileId` a file embedded in its text. */
export interface FileReference {
  contentId: number;
  fileId?: string;
}

export const newsInformationConfig = new InjectionToken('newsInformationConfig', {
  providedIn: 'root',
  factory: () => ({ maxSummaryItemsCount: 3 }),
});
