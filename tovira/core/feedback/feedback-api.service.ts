import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { filter, switchMap, take, type Observable } from 'rxjs';
import type { Feedback } from '../state/app.actions';

/** Takes what users think of the app. */
@Injectable({ providedIn: 'root' })
export class FeedbackApiService {
  private readonly http = inject(HttpClient);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  submitFeedback(feedback: Feedback): Observable<unknown> {
    const headers = { 'Content-Type': 'application/json' };
    return this.apiBaseUrl$.pipe(
      filter(Boolean),
      take(1),
      switchMap(gatewayUrl => this.http.post(joinUrl(gatewayUrl, '/api/v1/feedback/submit'), feedback, { headers })),
      take(1),
    );
  }
}
