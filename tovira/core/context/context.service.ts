import { Injectable, inject } from '@angular/core';
import { DEFAULT_LANGUAGE, TranslationService } from '@frame/language';
import { map, type Observable } from 'rxjs';

interface SignedInContext {
  /** A format of Angular's date pipe that follows the language. */
  DateFormat: string;
  Language: string;
}

/** The signed-in user's date format and language. */
@Injectable({ providedIn: 'root' })
export class ContextService {
  private readonly translation = inject(TranslationService);

  getContext(): Observable<SignedInContext> {
    return this.translation.currentLang$.pipe(
      map(language => ({ DateFormat: 'shortDate', Language: language ?? DEFAULT_LANGUAGE })),
    );
  }
}
