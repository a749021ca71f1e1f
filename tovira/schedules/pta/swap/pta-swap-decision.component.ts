/*
 * Asks for an optional comment and sends the decision on one swap. `kind` is a position in the
 * workflow's branches, and the branch found there supplies both the label on the form and the code
 * in the request. The texts are set once at the start, and the request is built from the swap when
 * the form is submitted. `submission` then waits for the matching success or failure action.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import {
  PostShiftSwapDecision,
  PostShiftSwapDecisionFail,
  PostShiftSwapDecisionSuccess,
  PtaShiftSwapType,
  type PtaShiftSwap,
  type PtaShiftSwapDecision,
} from '@tovira/time/pta';
import { PlaDateTimePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { ptaSubmission } from '../pta-submission';
import { forRequest, wallClockOf } from '../schedule-entries';
import { PtaShiftSwapDecisionKind } from './pta-swap-decision-kind';

/**
 * Keeps the clock time as written: '2031-03-07T07:00:00Z' becomes '2031-03-07T07:00'. Milliseconds
 * are accepted, too.
 */
const toRequestTime = (time: string | number) => forRequest(wallClockOf(time));

/** Approves or denies a swap, with a comment. */
@Component({
  selector: 'pta-swap-decision',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="label + '?'" [subtitle]="subtitle" [submission]="submission" [submitLabel]="label">
      <form [formGroup]="form" (ngSubmit)="decide()">
        <pla-form-item>
          <zuv-label>{{ 'pta.pto.comment_optional' | translate }}</zuv-label>
          <zuv-textarea formControlName="comments" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtaSwapDecisionComponent implements OnInit {
  private readonly translation = inject(TranslationService);
  private readonly times = inject(PlaDateTimePipe);

  /**
   * Must have a `workflowNode`, since the label and the request are both read from it.
   */
  @Input({ required: true }) swap!: PtaShiftSwap;
  @Input({ required: true }) kind!: PtaShiftSwapDecisionKind;

  protected label = '';
  protected subtitle = '';
  protected readonly submission = ptaSubmission('pta.schedule.shift_swap_decision_fail');
  protected readonly form = new FormGroup({ comments: new FormControl('', { nonNullable: true }) });

  ngOnInit(): void {
    const { workflowNode, requester, type } = this.swap;
    // A branch is a pair of code and label. For ['YES', 'Agree'] the button reads 'Agree' and the
    // title 'Agree?'.
    this.label = workflowNode!.branches[this.kind][1];
    const typeKey = type === PtaShiftSwapType.REQUEST ? 'pta.schedule.shift_swap' : 'pta.schedule.shift_give_away';
    this.subtitle = `${requester.fullname} - ${this.translation.instant(typeKey)}`;
  }

  protected decide(): void {
    const decisionRequest = this.createDecision();
    // Set before sending, so that the submission knows the shift's date. Formatting in UTC keeps a
    // shift soon after midnight from slipping to the previous day in zones further west.
    this.submission.about = this.times.transform(this.swap.myShift.startTime, 'materialDate', 'UTC');
    void this.submission.send(
      PostShiftSwapDecision({ decisionRequest, isApproval: this.kind === PtaShiftSwapDecisionKind.Approve }),
      PostShiftSwapDecisionSuccess,
      PostShiftSwapDecisionFail,
    );
  }

  /**
   * An empty comment is sent as null. Only a swap names the co-worker's shift; otherwise the two
   * fields are undefined and drop out of the JSON. That shift's `affectedDate` is milliseconds in
   * text, hence `Number`.
   */
  private createDecision(): PtaShiftSwapDecision {
    const { busObjId, type, myShift, otherShift, workflowNode } = this.swap;
    const { nodeId, branches } = workflowNode!;
    const isSwap = type === PtaShiftSwapType.REQUEST;
    return {
      busobjId: busObjId,
      nodeId,
      branch: branches[this.kind][0],
      comments: this.form.getRawValue().comments || null,
      dateAffected: toRequestTime(myShift.affectedDate),
      startTime: toRequestTime(myShift.startTime),
      substituteDateAffected: isSwap ? toRequestTime(Number(otherShift.affectedDate)) : undefined,
      substituteStartTime: isSwap ? toRequestTime(otherShift.startTime) : undefined,
    };
  }
}
