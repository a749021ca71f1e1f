/*
 * Offers one download action for news items that are files, and none for the rest. The place
 * decides its look: the detail page gets a visible label, other places only the icon.
 */
import { Injectable, inject } from '@angular/core';
import { memberOf } from '@frame/http';
import type { AppBarAction } from '@tovira/ui';
import { NewsInfoDataType, type NewsInfoItem } from './news-api';
import { NewsInformationDownloadService } from './news-information-download.service';
import { NewsInfoActionType } from './news-model';

@Injectable({ providedIn: 'root' })
export class NewsInfoActionsService {
  private readonly downloads = inject(NewsInformationDownloadService);

  getActions(item: NewsInfoItem, place: NewsInfoActionType): AppBarAction[] {
    if (memberOf(NewsInfoDataType, item.dataType) !== NewsInfoDataType.FILE) return [];
    return [
      {
        icon: 'download',
        label: place === NewsInfoActionType.DETAIL ? { translationKey: 'mobile.news.openAttachment' } : undefined,
        description: { translationKey: 'mobile.news.openAttachment' },
        isPrimary: true,
        // Nothing is fetched until the button is pressed; the handler keeps the item it was made
        // for.
        handler: () => this.downloads.downloadAttachment(item),
      },
    ];
  }
}
