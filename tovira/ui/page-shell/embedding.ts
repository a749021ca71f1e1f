import { Injectable, inject } from '@angular/core';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { of, type Observable } from 'rxjs';

/** Tells pages whether another web application shows the app in an iframe. */
@Injectable({ providedIn: 'root' })
export class Wr2RenderStyleService {
  private readonly page = inject(pageWindow);
  private readonly isEmbedded = !inject(runningInLumeno) && this.page.parent !== this.page;

  readonly isEmbedded$: Observable<boolean> = of(this.isEmbedded);
  /** Whether the embedding application has its own app bar. It adds "?appBar=delegated" to the iframe's URL. */
  readonly delegatedAppBar$: Observable<boolean> = of(
    this.isEmbedded && new URLSearchParams(this.page.location.search).get('appBar') === 'delegated',
  );
}

/** Sends messages to the embedding application. */
@Injectable({ providedIn: 'root' })
export class Wr2IframeService {
  private readonly page = inject(pageWindow);

  updateParentNavTitle(title: string): void {
    const { document, location, parent } = this.page;
    const origin = location.ancestorOrigins?.[0] ?? (document.referrer && new URL(document.referrer).origin);
    if (origin && origin !== 'null') parent.postMessage({ action: 'updateNavTitle', title }, origin);
  }
}
