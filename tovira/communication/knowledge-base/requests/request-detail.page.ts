/*
 * Drives the page of a single request from store signals. Entering the view dispatches a load, and
 * the computed signals derive the request, its state, the app bar action and the answer rows from
 * what arrives. Reopening goes through `reopening`, whose busy flag feeds back into the action;
 * new messages are written in a separate form. The request id is read once from the route and
 * fixes which store entries are shown.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { injectQuery } from '@frame/navigation';
import { TitleService } from '@frame/ui';
import { Store } from '@ngrx/store';
import { MyselfDataService } from '@tovira/core/people';
import { FormOpener, PlaDatePipe, PlaSharedModule, localDay, type AppBarAction } from '@tovira/ui';
import { map } from 'rxjs';
import { HelpSubmission } from '../form/help-submission';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import {
  DocumentType,
  FieldType,
  PAGE_SIZE,
  RequestStatus,
  isFieldVisible,
  type HelpRequest,
  type RequestComment,
  type UploadResult,
} from '../knowledge-base-api';
import { LoadMoreRequestComments, ReopenRequest, RequestDetailPageEntered } from '../store/knowledge-base.actions';
import { getComments, getRequest, getRequestForm } from '../store/knowledge-base.slice';
import { answerText } from './answer-text';
import { HrsdAttachmentCardComponent } from './attachment-card.component';

/** One request: its answers, its files, and the conversation with HR. */
@Component({
  selector: 'hrsd-knowledge-base-request-detail-page',
  imports: [HrsdAttachmentCardComponent, PlaSharedModule],
  templateUrl: './request-detail.page.html',
  styles: `
    .message {
      display: flex;
      gap: var(--zuv_ref_spacing_16);
      padding: var(--zuv_ref_spacing_16);
    }

    .message > div {
      min-width: 0;
    }

    .message p {
      margin: var(--zuv_ref_spacing_04) 0 0;
    }

    .message hrsd-attachment-card {
      margin-top: var(--zuv_ref_spacing_08);
    }

    .typed {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class HrsdKnowledgeBaseRequestDetailPage {
  private readonly store = inject(Store);
  /** "open" or "closed": the list that the request was chosen from. */
  private readonly status = injectQuery('status');
  private readonly navigation = inject(HrsdNavigationService);
  private readonly translation = inject(TranslationService);
  private readonly title = inject(TitleService);
  private readonly dates = inject(PlaDatePipe);
  private readonly forms = inject(FormOpener);
  protected readonly reopening = new HelpSubmission();
  protected readonly helperService = inject(HrsdTextsService);

  protected readonly DocumentType = DocumentType;
  /**
   * Must stay above the selectors below, which take the id when they are created. It comes from
   * the snapshot, so a later change of the route's parameter wouldn't be noticed.
   */
  protected readonly requestId = inject(ActivatedRoute).snapshot.paramMap.get('requestId') ?? '';
  private readonly myself = inject(MyselfDataService);
  /**
   * Stays `undefined` until the id has arrived. Until then `authorOf` takes no comment for the
   * user's own, and it corrects itself when the signal changes.
   */
  private readonly myEeid = toSignal(this.myself.getMyEeid());
  private readonly myName = toSignal(this.myself.getMyself().pipe(map(me => me?.fullName)));
  protected readonly detail = this.store.selectSignal(getRequest(this.requestId));
  protected readonly definition = this.store.selectSignal(getRequestForm(this.requestId));
  protected readonly comments = this.store.selectSignal(getComments(this.requestId));

  /**
   * Holds the request back until its form counts as loaded, even if the details arrive first.
   * Whatever depends on it, such as the Edit action, therefore waits for both.
   */
  protected readonly request = computed(() => (this.definition().loaded ? this.detail().value : null));
  protected readonly isArchived = computed(() => this.request()?.status === RequestStatus.ARCHIVED);
  /** Taken from the URL until the request has been loaded. It changes when the user reopens the request. */
  protected readonly isOpen = computed(() => {
    // A status of closed or archived means not open; another status means open. Before the request
    // is there, only the exact value "open" in the URL counts as open, so a missing parameter
    // means closed.
    const status = this.request()?.status;
    if (!status) return this.status() === 'open';
    return status !== RequestStatus.CLOSED && status !== RequestStatus.ARCHIVED;
  });
  /**
   * `getActions` also reads the busy flag, the open and archived states and the form, so a change
   * in one of these rebuilds the action too.
   */
  protected readonly actions = computed(() => this.getActions(this.request()));

  protected readonly rows = computed(() => {
    const definition = this.definition().value?.form_definition ?? {};
    const { fields = [] } = definition;
    // Visibility can depend on the answers to other fields, so these are looked up by slug among
    // all fields, hidden ones included. An unknown slug or a field without an answer gives an
    // empty list.
    const answersOf = (slug: string) => fields.find(field => field.slug === slug)?.values ?? [];
    const words = {
      date: (day: string) => this.dates.transform(localDay(day), 'longDate'),
      yesOrNo: (isYes: boolean) => this.translation.instant(isYes ? 'pellora.Yes' : 'pellora.No'),
    };
    // The position is noted before hidden fields are dropped, so it remains the place in the full
    // form. If the second of three fields is hidden, the rows have positions 0 and 2.
    return fields
      .map((field, position) => ({ field, position }))
      .filter(({ field }) => isFieldVisible(field.slug, definition, answersOf))
      .map(({ field, position }) => {
        // Only file fields give files, each renamed to the `id` and `name` that an attachment card
        // needs. Other fields get an empty list, whatever their values look like.
        const uploads = field.type_id === FieldType.FILE ? (field.values as UploadResult[] | undefined) : undefined;
        const files = uploads?.map(({ id, filename }) => ({ id, name: filename })) ?? [];
        return { position, label: field.label, text: answerText(field, words), files };
      });
  });

  /**
   * Ionic keeps a page alive beneath the pages opened on top of it and calls this hook on each
   * return, so the request is fresh again after an edit. `ngOnInit` would run only once.
   */
  ionViewWillEnter(): void {
    this.load();
  }

  ionViewDidEnter(): void {
    this.title.setTitleNoBranding(this.translation.instant('pellora.RequestDetails'));
  }

  /** An open request can be edited unless the server forbids it; a closed one can be reopened until it is archived. */
  getActions(request: HelpRequest | null): AppBarAction[] {
    const isBusy = this.reopening.busy();
    const action = (translationKey: string, daKey: string, handler: () => unknown) => [
      { label: { translationKey }, description: { translationKey }, daKey, isPrimary: true, isBusy, handler },
    ];
    // Nothing is offered until the request has been loaded, nor for an archived one. This check
    // comes first because an archived request also counts as not open and would otherwise get the
    // reopen button.
    if (!request || this.isArchived()) return [];
    if (!this.isOpen()) {
      return action('hrsd.requests.reopen', 'reopen-request-button', () => {
        this.reopening.about = request.name;
        void this.reopening.write(ReopenRequest({ id: request.id }));
      });
    }
    // Editing needs the form as well: a load can be over without having brought a value.
    return request.read_only || !this.definition().value
      ? []
      : action('pellora.Edit', 'edit-request-button', () => this.navigation.editRequest(request));
  }

  addMessage(): void {
    void this.forms.open(() => import('./add-message.component').then(file => file.HrsdAddMessageComponent), {
      requestId: this.requestId,
      requestName: this.request()?.name,
      canReopen: !this.isOpen() && !this.isArchived(),
    });
  }

  /** Who isn't the user is from HR. */
  protected authorOf({ creator }: RequestComment): { name: string; isMe: boolean } {
    // Ids are compared as text. The first check keeps a comment without a creator id from being
    // attributed to the user.
    const isMe = !!creator?.external_id && String(creator.external_id) === this.myEeid();
    // Falls back in steps: the creator's name, then the user's own name for their own comments,
    // and finally the translated name of the knowledge base.
    const name = creator?.name ?? (isMe ? this.myName() : undefined);
    return { name: name ?? this.translation.instant('mobile.home.knowledgeBase'), isMe };
  }

  protected load(): void {
    this.store.dispatch(RequestDetailPageEntered({ requestId: this.requestId, status: this.status() }));
  }

  protected loadMoreComments(): void {
    this.store.dispatch(LoadMoreRequestComments({ perPage: PAGE_SIZE, requestId: this.requestId }));
  }
}
