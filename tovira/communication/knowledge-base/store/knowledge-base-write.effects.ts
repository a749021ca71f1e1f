/*
 * Carries out HR help's changes on the server and turns each outcome into further actions. A write
 * action is planned into a service call, and its answer becomes a report for the store, often a
 * toast, and reloads of the lists it may have changed. File uploads run outside that queue, side
 * by side, until a form reset ends them. Failures come back as actions too, and separate effects
 * pick out those that need a toast. The class keeps no data of its own, so whatever a page shows
 * afterwards comes from the reloads and the reducer.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { type Observable, filter, map, mergeMap, takeUntil } from 'rxjs';
import {
  HrsdFileUploadService,
  HrsdRequestDraftService,
  HrsdRequestsService,
  HrsdSharedService,
} from '../hrsd-api.services';
import { loadRequest, loadRequestLists } from './knowledge-base-load.effects';
import * as Hrsd from './knowledge-base.actions';

/** Nothing is missing on the page if only the client settings fail, so this toast is short. */
const SETTINGS_TOAST_DURATION = 3000;

/**
 * This list is both the filter of `write$` and the source of the parameter type of `plan`. An
 * action added here also needs a case there, because that switch has no default.
 */
const WRITES = [
  Hrsd.SubmitRequest,
  Hrsd.PatchRequest,
  Hrsd.CreateDraft,
  Hrsd.UpdateDraft,
  Hrsd.DeleteDraft,
  Hrsd.DeleteDraftAttachment,
  Hrsd.AddMessage,
  Hrsd.ReopenRequest,
] as const;

interface Write {
  /**
   * The answer's content is ignored: the success handler takes no argument, and fresh data comes
   * from the reload.
   */
  send: Observable<unknown>;
  /** The text key of the toast. A submission has a dialog of its own. */
  done?: string;
  /** The request whose page shows the change. */
  requestId?: string;
}

/**
 * The lists are reloaded after every successful write, whatever it was, while a single request is
 * reloaded only if the write names one. A submission or a draft write therefore refreshes the
 * lists alone.
 */
const reload = (requestId?: string) => [...loadRequestLists(), ...(requestId ? loadRequest(requestId) : [])];

/** Sends HR help's writes, and tells the user how they went. */
@Injectable()
export class KnowledgeBaseWriteEffects {
  private readonly actions = inject(Actions);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();
  private readonly requests = inject(HrsdRequestsService);
  private readonly drafts = inject(HrsdRequestDraftService);
  private readonly hrsdFileUploadService = inject(HrsdFileUploadService);
  private readonly hrsdSharedService = inject(HrsdSharedService);

  /** Writes are sent one after another: a draft's attachment must be deleted before the draft becomes a request. */
  readonly write$ = createEffect(() =>
    this.actions.pipe(
      ofType(...WRITES),
      this.queueWrites(write => {
        // The cast holds because `ofType` has let through only the actions in `WRITES`.
        const { send, done, requestId } = this.plan(write as ReturnType<(typeof WRITES)[number]>);
        // Patching request 7, for example, yields the report, the toast `hrsd.request.updated`,
        // the list reloads and the reload of request 7. A failure yields `WriteFailed` alone and
        // reloads nothing.
        return this.settle(
          send,
          () => [
            Hrsd.WriteSucceeded({ write }),
            ...(done ? [ShowToastLocalized({ id: randomUuid(), translationKey: done, type: ToastType.Success })] : []),
            ...reload(requestId),
          ],
          error => Hrsd.WriteFailed({ write, requestId, error }),
        );
      }),
    ),
  );

  /**
   * The reset must end running uploads because it also sets their counter to 0. With two still
   * running, late answers would take the counter to -2, so the next upload would bring it to -1
   * and not show as loading. The late files would also turn up in the new form.
   */
  readonly uploadFile$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.UploadFile),
      mergeMap(({ payload }) =>
        this.settle(
          this.hrsdFileUploadService.fileUpload(payload.file),
          ({ id, filename }) => Hrsd.UploadFileSuccess({ id, name: filename }),
          error => Hrsd.UploadFileFail({ error }),
        ).pipe(takeUntil(this.actions.pipe(ofType(Hrsd.ResetUploadedFiles)))),
      ),
    ),
  );

  /** Forms show by themselves why they were refused. Only deleting an attachment needs a toast. */
  readonly showRefused$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.WriteFailed),
      filter(({ payload }) => payload.write.type === Hrsd.DeleteDraftAttachment.type),
      map(({ payload }) => this.failureToast(payload, 'hrsd.error.failedToDeleteDraftAttachment')),
    ),
  );

  readonly displayFailedToastForUpload$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.UploadFileFail),
      map(({ payload }) => this.failureToast(payload, 'hrsd.error.uploadFile')),
    ),
  );

  readonly displayFailedToastForLoadClientSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(Hrsd.LoadClientSettingsFail),
      map(() =>
        ShowToastLocalized({
          id: randomUuid(),
          translationKey: 'hrsd.error.failedToLoadClientSettings',
          type: ToastType.Danger,
          duration: SETTINGS_TOAST_DURATION,
        }),
      ),
    ),
  );

  private plan({ type, payload }: ReturnType<(typeof WRITES)[number]>): Write {
    switch (type) {
      case Hrsd.SubmitRequest.type:
        return { send: this.requests.submitRequest(payload.request) };
      case Hrsd.PatchRequest.type:
        return {
          send: this.requests.patchRequest(payload.id, payload.request),
          requestId: payload.id,
          done: 'hrsd.request.updated',
        };
      case Hrsd.CreateDraft.type:
        return {
          send: this.drafts.createDraft(payload.request),
          done: 'hrsd.form.submitDraft.success',
        };
      case Hrsd.UpdateDraft.type:
        return {
          send: this.drafts.updateDraft(payload.draftId, payload.draft, payload.shown),
          done: 'hrsd.form.submitDraft.success',
        };
      case Hrsd.DeleteDraft.type:
        return {
          send: this.drafts.deleteDraft(payload.draftId),
          done: 'hrsd.draft.deleted',
        };
      // Without `done`, success passes without a toast; `showRefused$` reports the failure.
      case Hrsd.DeleteDraftAttachment.type:
        return {
          send: this.drafts.deleteDraftAttachment(payload.draftId, payload.file.id),
        };
      case Hrsd.AddMessage.type:
        return {
          send: this.requests.addMessage(payload.requestId, payload.message),
          requestId: payload.requestId,
          done: 'hrsd.message.add.successful',
        };
      case Hrsd.ReopenRequest.type:
        return {
          send: this.requests.reopenRequest(payload.id),
          requestId: payload.id,
          done: 'hrsd.request.reopen.success',
        };
    }
  }

  /**
   * Takes the whole payload, not just its error, and gets finished text back from the service.
   * That is why it uses `ShowToast` and not the variant that takes a translation key.
   */
  private failureToast(failure: { error: unknown }, key: string) {
    const message = this.hrsdSharedService.getFailureAsString(failure, key);
    return ShowToast({ id: randomUuid(), message, type: ToastType.Danger });
  }
}
