import { joinUrl } from '@frame/http';
import { DEFAULT, sanitizeHtml, type SanitizeConfig } from '@tovira/ui';
import {
  asapScheduler,
  filter,
  fromEvent,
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

const WITH_INNER_LINKS: SanitizeConfig = {
  ...DEFAULT,
  allowedAttributes: { ...DEFAULT.allowedAttributes, '*': ['id'] },
  hasInnerLinks: true,
};

/**
 * Sanitises markup. While `element` shows it, those pictures load that need the access token, which an `img` can't send,
 * and links to places in the text scroll there.
 *
 * @param load returns null for pictures that the browser can load by itself
 */
export function markupWithPictures(
  markup: string,
  element: HTMLElement,
  load: (address: string) => Observable<Blob | null> | null,
): Observable<string> {
  // A template's content is inert: its pictures are not fetched.
  const template = Object.assign(element.ownerDocument.createElement('template'), {
    innerHTML: sanitizeHtml(markup, WITH_INNER_LINKS),
  });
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
  const innerLinks$ = fromEvent(element, 'click').pipe(tap(event => followInnerLink(event, element)));
  return merge(scheduled([pictures], asapScheduler).pipe(mergeMap(loads => merge(...loads))), innerLinks$).pipe(
    ignoreElements(),
    startWith(template.innerHTML),
  );
}

function followInnerLink(event: Event, element: HTMLElement): void {
  const link = (event.target as Element).closest('a[href^="#"]');
  if (!link) return;
  // Otherwise, the browser would open a page of the app.
  event.preventDefault();
  const name = CSS.escape(`user-content-${link.getAttribute('href')!.slice(1)}`);
  const place = element.querySelector<HTMLElement>(`#${name}, [name=${name}]`);
  if (!place) return;
  place.scrollIntoView();
  place.tabIndex = -1;
  place.focus({ preventScroll: true });
}

/** Completes the addresses of pictures and links that have only a path, because those are on the gateway. */
export const withCompleteAddresses = (markup: string, gatewayUrl: string): string =>
  markup.replace(/\b(src|href)="\/(?!\/)/g, (_, name: string) => `${name}="${joinUrl(gatewayUrl, '')}`);
