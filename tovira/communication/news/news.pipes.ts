import { Pipe, inject, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml, type SafeResourceUrl } from '@angular/platform-browser';
import { sanitizeHtml } from '@tovira/ui';
import {
  asapScheduler,
  filter,
  from,
  fromEvent,
  ignoreElements,
  map,
  merge,
  mergeMap,
  of,
  scheduled,
  startWith,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { objectUrl } from '../object-url';
import { NewsInformationDownloadService } from './news-information-download.service';
import { NewsInformationService } from './news-information.service';
import type { DownloadedFile } from './news-model';

const PLACEHOLDER = './assets/images/news-info-thumbnail-placeholder.svg';

const addressOf = ({ data, contentType }: DownloadedFile) => objectUrl(new Blob([data], { type: contentType }));
const embeddedFileId = (address: string | null) => /\/news\/items\/\d+\/files\/([\w.-]+)$/.exec(address ?? '')?.[1];

/** A placeholder, then the thumbnail: it needs the access token, which an `img` cannot send. */
@Pipe({ name: 'newsInfoThumbnailSrc' })
export class NewsInfoThumbnailSrcPipe implements PipeTransform {
  private readonly news = inject(NewsInformationService);
  private readonly sanitizer = inject(DomSanitizer);

  transform(thumbnailUrl: string | undefined, contentId: number | undefined): Observable<string | undefined>;
  transform(
    thumbnailUrl: string | undefined,
    contentId: number | undefined,
    trusted: boolean,
  ): Observable<SafeResourceUrl | undefined>;
  transform(
    thumbnailUrl: string | undefined,
    contentId: number | undefined,
    trusted = false,
  ): Observable<SafeResourceUrl | undefined> {
    if (!thumbnailUrl || contentId === undefined) return of(undefined);
    return this.news.getContentThumbnail(String(contentId), thumbnailUrl).pipe(
      filter(Boolean),
      switchMap(addressOf),
      map(url => (trusted ? this.sanitizer.bypassSecurityTrustResourceUrl(url) : url)),
      startWith(PLACEHOLDER),
    );
  }
}

/** Sanitises an item's text. While `element` shows it, its embedded pictures load and a tap opens its files. */
@Pipe({ name: 'newsInfoContentHtml' })
export class NewsInfoContentHtmlPipe implements PipeTransform {
  private readonly news = inject(NewsInformationService);
  private readonly downloads = inject(NewsInformationDownloadService);
  private readonly sanitizer = inject(DomSanitizer);

  transform(text: string, contentId: number, element: HTMLElement): Observable<SafeHtml> {
    // A template's content is inert: its pictures are not fetched.
    const template = Object.assign(element.ownerDocument.createElement('template'), { innerHTML: sanitizeHtml(text) });
    const fileIds = new Set<string>();
    for (const picture of template.content.querySelectorAll('img')) {
      const fileId = embeddedFileId(picture.getAttribute('src'));
      if (!fileId) continue;
      fileIds.add((picture.dataset['fileId'] = fileId));
      picture.src = PLACEHOLDER;
    }

    const pictures$ = scheduled([fileIds], asapScheduler).pipe(
      tap(() => this.news.setContentRendered()),
      mergeMap(ids => from(ids)),
      mergeMap(fileId => this.showPicture(element, contentId, fileId)),
    );
    const files$ = fromEvent(element, 'click').pipe(tap(event => this.openFile(event, contentId)));
    return merge(pictures$, files$).pipe(
      ignoreElements(),
      startWith(this.sanitizer.bypassSecurityTrustHtml(template.innerHTML)),
    );
  }

  private showPicture(element: HTMLElement, contentId: number, fileId: string) {
    return this.news.getContentPicture(contentId, fileId).pipe(
      filter(Boolean),
      switchMap(addressOf),
      tap(url =>
        element.querySelectorAll(`img[data-file-id="${fileId}"]`).forEach(img => img.setAttribute('src', url)),
      ),
    );
  }

  /** The file needs the access token, which a link cannot send. */
  private openFile(event: Event, contentId: number): void {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    const fileId = link && embeddedFileId(link.href);
    if (!fileId) return;
    event.preventDefault();
    this.downloads.downloadEmbeddedFile(String(contentId), fileId, false, link.textContent ?? '');
  }
}
