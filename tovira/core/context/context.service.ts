import { Injectable, inject } from '@angular/core';
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { map, type Observable } from 'rxjs';

export interface SignedInContext {
  /** A pattern of the framework's date formatting; this one follows the language. */
  DateFormat: string;
  Language: string;
}

/** How the signed-in user reads dates and texts. */
@Injectable({ providedIn: 'root' })
export class ContextService {
  private readonly translation = inject(TranslationService);

  getContext(): Observable<SignedInContext> {
    return this.translation.currentLang$.pipe(
      map(language => ({ DateFormat: 'shortDate', Language: language ?? DEFAULT_LANGUAGE })),
    );
  }
}
