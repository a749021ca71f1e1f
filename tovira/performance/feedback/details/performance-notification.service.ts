/*
 * Sends e-mail requests as GraphQL mutations and reduces each answer to an id or null. The
 * personal nudge fills in the fixed client, sender and template and goes through the general send
 * method, while the anonymous one has its own mutation that needs just the feedback's id. Both end
 * in the same operator, which yields one value and completes, so callers must check for null
 * instead of handling errors.
 */
import { Injectable, inject } from '@angular/core';
import { catchError, defaultIfEmpty, map, of, pipe, take, type Observable, type OperatorFunction } from 'rxjs';
import { PerformanceGraphQlClient } from '../../core';
import type { NotificationRequest } from '../feedback-api';
import { anonymousNudge, createN10nRequest } from '../feedback.documents';

/** Null when the notification was not sent. */
export type NotificationResult = { id: string } | null;

/** E-mails that the performance gateway sends for the app. These streams never fail: the result is null instead. */
@Injectable({ providedIn: 'root' })
export class PerformanceNotificationService {
  private readonly client = inject(PerformanceGraphQlClient);

  readonly CLIENT_ID = 'performance-app';
  readonly TEMPLATE_NAME = 'nudge.vtl';
  readonly SENDER_EMAIL = 'no-reply@tovira.example';

  sendNudgeNotification(
    recipientEmail: string | null,
    recipientId: string,
    note: string,
    senderFullName: string,
    buttonURL: string,
  ): Observable<NotificationResult> {
    // The order changes here: this method takes the e-mail before the id, but sendNotification
    // takes the id first.
    return this.sendNotification(
      this.CLIENT_ID,
      recipientId,
      recipientEmail,
      this.SENDER_EMAIL,
      this.TEMPLATE_NAME,
      'noteIncluded',
      { senderFullName, note, buttonURL },
    );
  }

  sendNotification(
    clientId: string,
    recipientId: string,
    recipientEmail: string | null,
    senderEmail: string,
    templateName: string,
    subTemplate: string,
    emailParams: NotificationRequest['emailParams'],
  ): Observable<NotificationResult> {
    const variables = { clientId, recipientId, recipientEmail, senderEmail, templateName, subTemplate, emailParams };
    return this.client
      .mutate({ mutation: createN10nRequest, variables, fetchPolicy: 'no-cache' })
      .pipe(resultOrNull(({ data }) => data?.createN10nRequest));
  }

  /** The gateway reminds those who haven't answered, without revealing who they are. */
  sendAnonymousNudgeNotification(feedbackId: string): Observable<NotificationResult> {
    return this.client
      .mutate({ mutation: anonymousNudge, variables: { feedbackId }, fetchPolicy: 'no-cache' })
      .pipe(resultOrNull(({ data }) => data?.anonymousNudgeResponse));
  }
}

/**
 * The order of the operators matters. Because catchError comes after map, an exception thrown by
 * read becomes null as well as a failed call. An answer without data gives undefined, which turns
 * into null, and defaultIfEmpty covers a source that completes without a value.
 */
function resultOrNull<Answer>(
  read: (answer: Answer) => NotificationResult | undefined,
): OperatorFunction<Answer, NotificationResult> {
  return pipe(
    take(1),
    map(answer => read(answer) ?? null),
    catchError(() => of(null)),
    defaultIfEmpty(null),
  );
}
