import { joinUrl } from '@frame/http';
import { sanitizeHtml } from '@tovira/ui';
import {
  asapScheduler,
  filter,
  ignoreElements,
  merge,
  mergeMap,
  scheduled,
  startWith,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { objectUrl } from './object-url';

export const PICTURE_PLACEHOLDER = './assets/images/news-info-thumbnail-placeholder.svg';

/**
 * Sanitises markup. While `element` shows it, those pictures load that need the access token, which an `img` can't send.
 *
 * @param load returns null for pictures that the browser can load by itself
 */
export function markupWithPictures(
  markup: string,
  element: HTMLElement,
  load: (address: string) => Observable<Blob | null> | null,
): Observable<string> {
  // A template's content is inert: its pictures are not fetched.
  const template = Object.assign(element.ownerDocument.createElement('template'), { innerHTML: sanitizeHtml(markup) });
  const pictures = [...template.content.querySelectorAll('img')].flatMap((picture, index) => {
    const blob$ = load(picture.getAttribute('src') ?? '');
    if (!blob$) return [];
    picture.dataset['index'] = String(index);
    picture.src = PICTURE_PLACEHOLDER;
    return blob$.pipe(
      filter(Boolean),
      switchMap(objectUrl),
      tap(url => element.querySelector(`img[data-index="${index}"]`)?.setAttribute('src', url)),
    );
  });
  return scheduled([pictures], asapScheduler).pipe(
    mergeMap(loads => merge(...loads)),
    ignoreElements(),
    startWith(template.innerHTML),
  );
}

/** Completes the addresses of pictures and links that have only a path, because those are on the gateway. */
export const withCompleteAddresses = (markup: string, gatewayUrl: string): string =>
  markup.replace(/\b(src|href)="\/(?!\/)/g, (_, name: string) => `${name}="${joinUrl(gatewayUrl, '')}`);
