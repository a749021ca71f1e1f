/*
 * Passes the feedback unchanged to the gateway as the body of a POST request. Failures aren't
 * caught here, but reach the subscriber.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Observable } from 'rxjs';
import type { Feedback } from '../state/app.actions';

/** Sends users' feedback about the app. */
@Injectable({ providedIn: 'root' })
export class FeedbackApiService {
  private readonly gateway = inject(GatewayClient);

  submitFeedback(feedback: Feedback): Observable<unknown> {
    return this.gateway.post('/api/v1/feedback/submit', feedback);
  }
}
