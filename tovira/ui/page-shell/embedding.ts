import { Injectable, inject } from '@angular/core';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { of, type Observable } from 'rxjs';

/** How pages are drawn where another web application shows the app in a frame. */
@Injectable({ providedIn: 'root' })
export class Wr2RenderStyleService {
  private readonly page = inject(pageWindow);
  private readonly isEmbedded = !inject(runningInLumeno) && this.page.parent !== this.page;

  readonly isEmbedded$: Observable<boolean> = of(this.isEmbedded);
  /** The embedding application draws the app bar itself: it says so with "?appBar=delegated" in the frame's address. */
  readonly delegatedAppBar$: Observable<boolean> = of(
    this.isEmbedded && new URLSearchParams(this.page.location.search).get('appBar') === 'delegated',
  );
}

/** Speaks to the embedding application. */
@Injectable({ providedIn: 'root' })
export class Wr2IframeService {
  private readonly page = inject(pageWindow);

  updateParentNavTitle(title: string): void {
    const { document, location, parent } = this.page;
    const origin = location.ancestorOrigins?.[0] ?? (document.referrer && new URL(document.referrer).origin);
    if (origin && origin !== 'null') parent.postMessage({ action: 'updateNavTitle', title }, origin);
  }
}
