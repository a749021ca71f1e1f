/*
 * Turns a news item's thumbnail address and its text into values that a template can bind. Both
 * pipes wait for the first gateway address, fetch files through the news service and return a
 * stream. That stream owns its resources: object URLs and the click listener last as long as the
 * subscription, so the template should hold it with the async pipe.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml, type SafeResourceUrl } from '@angular/platform-browser';
import { apiBaseUrl$ } from '@frame/contracts';
import { isAtGateway, mayBeAtGateway } from '@frame/http';
import {
  asapScheduler,
  filter,
  fromEvent,
  ignoreElements,
  map,
  merge,
  of,
  scheduled,
  startWith,
  switchMap,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { PICTURE_PLACEHOLDER, markupWithPictures, withCompleteAddresses } from '../markup-pictures';
import { objectUrl } from '../object-url';
import { NewsInformationDownloadService } from './news-information-download.service';
import { NewsInformationService } from './news-information.service';
import type { DownloadedFile } from './news-model';

/**
 * The URL is created on subscription and revoked on unsubscribe. Ending the stream after its first
 * value would therefore break the picture that uses it.
 */
const addressOf = ({ data, contentType }: DownloadedFile) => objectUrl(new Blob([data], { type: contentType }));

/** The id of the item's file that an address in its text names. */
function embeddedFileId(address: string): string | undefined {
  // '/news/items/12/files/a%20b.png?x=1' gives 'a%20b.png', decoded to 'a b.png'. A further path
  // segment after the id means no match. The item number in the address is not used; callers pass
  // their own.
  const [, id] = /\/news\/items\/\d+\/files\/([^/?#]+)(?:[?#]|$)/.exec(address) ?? [];
  try {
    return id && decodeURIComponent(id);
  } catch {
    // decodeURIComponent throws on a malformed escape such as '50%', and then the id is used as it
    // is written.
    return id;
  }
}

/**
 * A placeholder, then the thumbnail: it needs the access token, which an `img` cannot send. If the gateway doesn't have it,
 * it is on another server, such as a content network, where the browser loads it without the token.
 */
@Pipe({ name: 'newsInfoThumbnailSrc' })
export class NewsInfoThumbnailSrcPipe implements PipeTransform {
  private readonly news = inject(NewsInformationService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly gatewayUrl$ = inject(apiBaseUrl$);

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
    // Compared with undefined because 0 would be a valid number here. Without an address there is
    // not even a placeholder.
    if (!thumbnailUrl || contentId === undefined) return of(undefined);
    // The placeholder comes at once, before the gateway address is known. After take(1), a later
    // change of that address does not load the thumbnail again.
    return this.gatewayUrl$.pipe(
      filter(Boolean),
      take(1),
      switchMap(gatewayUrl =>
        mayBeAtGateway(thumbnailUrl, gatewayUrl)
          ? this.news.getContentThumbnail(String(contentId), thumbnailUrl)
          : of(null),
      ),
      switchMap(file => (file ? addressOf(file) : this.elsewhere(thumbnailUrl))),
      map(url => (trusted ? this.sanitizer.bypassSecurityTrustResourceUrl(url) : url)),
      startWith(PICTURE_PLACEHOLDER),
    );
  }

  /**
   * Emits nothing for a relative address or one at the gateway, so the placeholder stays when the
   * gateway had no such file. The `!` relies on transform having waited for a gateway address
   * first.
   */
  private elsewhere(url: string): Observable<string> {
    return this.gatewayUrl$.pipe(
      take(1),
      filter(gatewayUrl => /^https?:/i.test(url) && !isAtGateway(url, gatewayUrl!)),
      map(() => url),
    );
  }
}

/** Sanitises an item's text. While `element` shows it, its embedded pictures load and a tap opens its files. */
@Pipe({ name: 'newsInfoContentHtml' })
export class NewsInfoContentHtmlPipe implements PipeTransform {
  private readonly news = inject(NewsInformationService);
  private readonly downloads = inject(NewsInformationDownloadService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly gatewayUrl$ = inject(apiBaseUrl$);

  transform(text: string, contentId: number, element: HTMLElement): Observable<SafeHtml> {
    const html$ = this.gatewayUrl$.pipe(
      filter(Boolean),
      take(1),
      switchMap(gatewayUrl =>
        markupWithPictures(withCompleteAddresses(text, gatewayUrl), element, address => {
          // A null tells that the address names no file of an item, so nothing is fetched for it
          // here.
          const fileId = embeddedFileId(address);
          return fileId ? this.pictureOf(contentId, fileId) : null;
        }),
      ),
    );
    // Runs after the current synchronous work, because the async pipe subscribes during change
    // detection, when a state change could upset the view being checked.
    const rendered$ = scheduled([null], asapScheduler).pipe(tap(() => this.news.setContentRendered()));
    // One listener on the container also covers links that are put into it later.
    const files$ = fromEvent(element, 'click').pipe(tap(event => this.openFile(event, contentId)));
    // Only the markup reaches the template; the other two streams run for their effects. Angular
    // does not sanitise this value again, so it relies on what markupWithPictures returns.
    return merge(
      html$.pipe(map(html => this.sanitizer.bypassSecurityTrustHtml(html))),
      merge(rendered$, files$).pipe(ignoreElements()),
    );
  }

  private pictureOf(contentId: number, fileId: string): Observable<Blob | null> {
    return this.news
      .getContentPicture(contentId, fileId)
      .pipe(map(file => file && new Blob([file.data], { type: file.contentType })));
  }

  /** The file needs the access token, which a link cannot send. */
  private openFile(event: Event, contentId: number): void {
    // The tap may land on an element inside the link, such as bold text, so the link is searched
    // for upwards.
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    const fileId = link && embeddedFileId(link.href);
    // Other links keep the browser's normal behaviour.
    if (!fileId) return;
    event.preventDefault();
    this.downloads.downloadEmbeddedFile(String(contentId), fileId, false, link.textContent ?? '');
  }
}
