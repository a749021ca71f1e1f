/*
 * Prepares a request for its template: whom it is about, which groups of changes to show and
 * whether to offer the unchanged ones. It loads nothing itself: the parent passes in the item with
 * its loading and error state, and receives the wish to reload and the taps on persons. All that
 * is derived copes with an item that isn't there yet.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { PlaSharedModule, type BannerData } from '@tovira/ui';
import { isUnchanged, type InboxItemDetails } from '../inbox-api';
import { ApproverActivityComponent } from './approver-activity.component';
import { InboxDetailChangeComponent } from './inbox-detail-change.component';
import { InboxDetailHeadingComponent } from './inbox-detail-heading.component';
import { InboxDetailPersonComponent } from './inbox-detail-person.component';

/** A request: who asks, what changes, and what its approvers have done. */
@Component({
  selector: 'pla-inbox-detail',
  imports: [
    ApproverActivityComponent,
    InboxDetailChangeComponent,
    InboxDetailHeadingComponent,
    InboxDetailPersonComponent,
    PlaSharedModule,
  ],
  templateUrl: './inbox-detail.component.html',
})
export class InboxDetailComponent {
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);

  readonly itemDetails = input<InboxItemDetails>();
  readonly isLoading = input(false);
  /** The request's error, which tells whether the item exists. */
  readonly isError = input<unknown>();
  readonly reload = output();
  readonly personClicked = output<string>();

  /** Only if it isn't the requester, whose name stands in the row below. */
  protected readonly subject = computed(() => {
    // Names are compared, not ids. Without an item both sides are undefined, hence equal, and
    // there is no subject.
    const item = this.itemDetails();
    return item?.forEmployeeName === item?.byEmployeeName ? undefined : item?.forEmployeeName;
  });
  /**
   * A template reaches only members of its class, hence the imported function as a field.
   */
  protected readonly isUnchanged = isUnchanged;
  protected readonly bannerData = signal<BannerData | null>(null);
  protected readonly showUnchanged = signal(false);
  /**
   * Offered only if at least one change is unchanged, and not for a picture request, whatever its
   * changes are.
   */
  protected readonly showUnchangedValuesToggle = computed(
    () =>
      this.itemDetails()?.jobCode !== WorkflowJobCode.Picture &&
      !!this.itemDetails()?.changeGroups?.some(({ changes }) => changes?.some(isUnchanged)),
  );
  /**
   * Drops whole groups, not single changes: a group with one changed and one unchanged field stays
   * complete, and the unchanged row has to hide itself. While `showUnchanged` is off, a group
   * without changes is dropped too.
   */
  protected readonly groups = computed(() =>
    this.itemDetails()?.changeGroups?.filter(
      ({ changes }) => this.showUnchanged() || changes?.some(change => !isUnchanged(change)),
    ),
  );

  /**
   * The comments are shown as they are; only the dialog's title is a key to translate.
   */
  protected showComments(comments: string): void {
    this.dialogs.show(comments, this.translation.instant('pellora.InitiatorComments'));
  }
}
