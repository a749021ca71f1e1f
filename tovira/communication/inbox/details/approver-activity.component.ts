/*
 * Lists what the approvers of a request have done, at first only the latest three entries.
 * `activity` comes from the parent and `rendered` turns it into rows; the only state of its own is
 * `viewingAll`, which the heading's action flips. A tap on a row either opens the comments in a
 * dialog or hands the employee's id to the parent.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaDatePipe, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import type { InboxApproverActivity } from '../inbox-api';
import { outcomeLabel } from '../inbox-status-labels';
import { InboxDetailPersonComponent } from './inbox-detail-person.component';

const SHOWN_AT_FIRST = 3;

export interface InboxApprover {
  eeid?: string;
  name: string;
  /** A translation key. */
  label: string;
  /**
   * The date and the comments, joined by a dot; a missing part is left out together with its dot.
   */
  subLabel: string;
  comments?: string;
}

@Component({
  selector: 'pla-inbox-approver-activity',
  imports: [InboxDetailPersonComponent, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'mobile.inbox.approverActivity' | translate" [actions]="toggle()" />
    <div class="pla-surface pla-divided">
      @for (approver of rendered(); track $index) {
        <pla-inbox-detail-person
          [name]="approver.name"
          [label]="approver.label | translate"
          [subLabel]="approver.subLabel"
          [employeeId]="approver.eeid"
          [hasMore]="!!approver.comments"
          (personClicked)="showDetails(approver)" />
      }
    </div>
  `,
})
export class ApproverActivityComponent {
  private readonly dates = inject(PlaDatePipe);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);

  /** The oldest first. */
  readonly activity = input.required<InboxApproverActivity[]>();
  readonly personClicked = output<string>();

  private readonly viewingAll = signal(false);

  /**
   * A negative start counts from the end: of five entries `slice(-3)` keeps the third to the
   * fifth, of two it keeps both. The order stays oldest first.
   */
  protected readonly rendered = computed(() =>
    this.activity()
      .slice(this.viewingAll() ? 0 : -SHOWN_AT_FIRST)
      .map(({ eeid, name, code, date, comments }): InboxApprover => ({
        eeid,
        name,
        comments,
        label: outcomeLabel(code),
        subLabel: [this.dates.transform(date), comments].filter(Boolean).join(' · '),
      })),
  );

  protected readonly toggle = computed((): AppBarAction[] => {
    // With three entries or fewer nothing is hidden, so the heading gets no action.
    if (this.activity().length <= SHOWN_AT_FIRST) return [];
    const translationKey = this.viewingAll() ? 'pellora.less' : 'pellora.ViewAll';
    return [{ label: { translationKey }, isPrimary: true, handler: () => this.viewingAll.update(all => !all) }];
  });

  /**
   * Comments win over the profile: a row that has both opens the dialog and emits nothing. A row
   * with neither isn't tappable in the first place. `label` is still a key here, so it is
   * translated for the dialog.
   */
  protected showDetails({ eeid, name, label, comments }: InboxApprover): void {
    if (comments) this.dialogs.show(comments, name, this.translation.instant(label));
    else if (eeid) this.personClicked.emit(eeid);
  }
}
