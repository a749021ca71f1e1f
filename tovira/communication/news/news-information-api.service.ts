/*
 * Maps each news request to a gateway call and shapes the answer for the rest of the feature. Box
 * answers are merged with the paging fields that readPage derives from them, while files and
 * thumbnails become a DownloadedFile. No state is kept between calls, and a failed request reaches
 * the subscriber as an error.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, readPage } from '@frame/http';
import { map, type Observable } from 'rxjs';
import { GatewayLinksService } from '../gateway-links.service';
import { NewsPath, type ContentBoxAnswer, type ContentBoxPage, type NewsInfoItem } from './news-api';
import { newsInformationConfig, type DownloadedFile, type FileReference } from './news-model';

const PAGE_SIZE = 20;

/**
 * Prefers the encoded form: a header with filename="a.pdf" and filename*=UTF-8''%C3%A4.pdf gives
 * ä.pdf. Without that form the plain name is taken, up to a quote or semicolon. A missing header
 * gives undefined.
 */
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
    // The same number goes to the server and to readPage, so that the paging is worked out for the
    // size that was asked for.
    const itemsPerBox = this.config.maxSummaryItemsCount;
    return this.gateway
      .getList<ContentBoxAnswer>(NewsPath.summary, { query: { itemsPerBox } })
      .pipe(map(boxes => boxes.map(box => ({ ...box, ...readPage(box, itemsPerBox) }))));
  }

  getContentBox(contentBoxId: string, page: number): Observable<ContentBoxPage> {
    return this.gateway
      .get<ContentBoxAnswer>(NewsPath.contentBox, { params: { contentBoxId }, query: { page, limit: PAGE_SIZE } })
      .pipe(map(box => ({ ...box, ...readPage(box, PAGE_SIZE) })));
  }

  getItem(contentId: number): Observable<NewsInfoItem> {
    return this.gateway.get(NewsPath.item, { params: { contentId } });
  }

  getThumbnail(contentId: string, url: string): Observable<DownloadedFile> {
    // There are no headers to read here, so the type comes from the blob and the content id serves
    // as the name.
    return this.links.getBlob(url).pipe(map(data => ({ data, contentType: data.type, fileName: contentId })));
  }

  getFile({ contentId, fileId }: FileReference): Observable<DownloadedFile> {
    const path = fileId ? NewsPath.embeddedFile : NewsPath.attachment;
    // The whole response is requested because type and name are in its headers. An answer without
    // a body gives an empty Blob. If the headers give no name, file p7 of item 42 is called p7 and
    // the item's attachment 42.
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
