import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { map, type Observable } from 'rxjs';
import { GatewayLinksService } from '../gateway-links.service';
import { NewsPath, type ContentBoxPage, type NewsInfoItem } from './news-api';
import { newsInformationConfig, type DownloadedFile, type FileReference } from './news-model';

const PAGE_SIZE = 20;

function fileNameOf(disposition: string | null): string | undefined {
  const [, encoded] = /filename\*=UTF-8''([^;]+)/i.exec(disposition ?? '') ?? [];
  return encoded ? decodeURIComponent(encoded) : /filename="?([^";]+)/i.exec(disposition ?? '')?.[1];
}

@Injectable({ providedIn: 'root' })
export class NewsInformationApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly links = inject(GatewayLinksService);
  private readonly config = inject(newsInformationConfig);

  getLatest(): Observable<NewsInfoItem[]> {
    return this.gateway.getList(NewsPath.latest);
  }

  getSummary(): Observable<ContentBoxPage[]> {
    return this.gateway.getList(NewsPath.summary, { query: { itemsPerBox: this.config.maxSummaryItemsCount } });
  }

  getContentBox(contentBoxId: string, page: number): Observable<ContentBoxPage> {
    return this.gateway.get(NewsPath.contentBox, { params: { contentBoxId }, query: { page, limit: PAGE_SIZE } });
  }

  getItem(contentId: number): Observable<NewsInfoItem> {
    return this.gateway.get(NewsPath.item, { params: { contentId } });
  }

  getThumbnail(contentId: string, url: string): Observable<DownloadedFile> {
    return this.links.getBlob(url).pipe(map(data => ({ data, contentType: data.type, fileName: contentId })));
  }

  getFile({ contentId, fileId }: FileReference): Observable<DownloadedFile> {
    const path = fileId ? NewsPath.embeddedFile : NewsPath.attachment;
    return this.gateway
      .request<Blob>('GET', path, { params: { contentId, fileId: fileId ?? '' }, responseType: 'blob' })
      .pipe(
        map(({ body, headers }) => ({
          data: body ?? new Blob(),
          contentType: headers.get('Content-Type') ?? 'application/octet-stream',
          fileName: fileNameOf(headers.get('Content-Disposition')) ?? fileId ?? String(contentId),
        })),
      );
  }
}
