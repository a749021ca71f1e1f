import { Injectable, inject } from '@angular/core';
import { Title } from '@angular/platform-browser';
import type { TranslationParams } from '@frame/contracts';
import { TranslationService } from '@frame/language';

/** The document's title. */
@Injectable({ providedIn: 'root' })
export class TitleService {
  private readonly title = inject(Title);
  private readonly translation = inject(TranslationService);

  setTitleByKey(key: string, params?: TranslationParams): void {
    this.setTitle(this.translation.instant(key, params));
  }

  /** Sets the title of an overlay. Returns a function that restores the page's title, if the page is still open. */
  coverTitleByKey(key: string): () => void {
    const covered = this.title.getTitle();
    this.setTitleByKey(key);
    const cover = this.title.getTitle();
    return () => {
      if (this.title.getTitle() === cover) this.setTitleNoBranding(covered);
    };
  }

  setTitle(text: string): void {
    this.setTitleNoBranding(`${text} | Tovira`);
  }

  setTitleNoBranding(text: string): void {
    this.title.setTitle(text);
  }

  /** Empties the document's title. @public */
  clearTitle(): void {
    this.setTitleNoBranding('');
  }
}
