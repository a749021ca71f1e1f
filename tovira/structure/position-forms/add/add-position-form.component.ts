/*
 * Collects a new position on the shared position form and hands it to the parent for saving. A
 * newly chosen job drops the employees picked so far and is reported upwards. The job from which
 * the user came is filled in when the list of jobs arrives and takes the same path as a choice by
 * hand. On save, the form's values become payloads for the job node, the position and its
 * employees.
 */
import { Component, input, output, signal, type OnChanges, type OnInit, type SimpleChanges } from '@angular/core';
import { Validators } from '@angular/forms';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { PositionStatusCode, type AddPositionSaveEvent, type PositionDetails } from '../../core';
import { PositionForm, type FormMode } from '../position-form';
import { PositionFormParts } from '../position-form-parts';

const { ACTIVE, INACTIVE, PROPOSED } = PositionStatusCode;

@Component({
  selector: 'bs-pa-add-position-form',
  imports: [PositionFormParts],
  templateUrl: '../position-form.html',
  styleUrls: ['../../shared/page.css', '../position-form.css'],
})
export class AddPositionFormComponent extends PositionForm implements OnInit, OnChanges {
  /** The org unit of the node from which the user came. If that is a job, it is preselected. */
  readonly jobOrgUnitId = input<string>();
  readonly savePayloadEmitter = output<AddPositionSaveEvent>();
  readonly emitJobChangedEvent = output<string>();

  protected readonly mode: FormMode = 'Add';
  protected readonly position = signal<PositionDetails | undefined>(undefined);

  constructor() {
    super();
    this.controls.positionStatus.setValue(ACTIVE);
    this.controls.notes.addValidators(Validators.maxLength(100));
    // An emptied job is filtered out, so going from job A to none and back to A reports A once and
    // keeps the chosen employees.
    this.controls.job.valueChanges
      .pipe(
        map(job => job?.jobOrgUnitId),
        filter(Boolean),
        distinctUntilChanged(),
      )
      .subscribe(jobOrgUnitId => {
        // Who is eligible depends on the job.
        this.employeeChoice.set(undefined);
        this.emitJobChangedEvent.emit(jobOrgUnitId);
      });
  }

  ngOnChanges({ allJobsData }: SimpleChanges): void {
    const job = this.allJobsData()?.find(({ jobOrgUnitId }) => jobOrgUnitId === this.jobOrgUnitId());
    // A job that is already in the form wins over the preselection, even if the list of jobs
    // arrives again.
    if (allJobsData && job && !this.controls.job.value) this.controls.job.setValue(job);
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.controls.effectiveDate.valueChanges.pipe(filter(Boolean)).subscribe(() => this.followDate());
  }

  protected offersStatus(status: PositionStatusCode): boolean {
    if (this.isFutureDatedOptionEnabled()) return status === PROPOSED;
    // Without a future date, a position can start as inactive just as long as nobody is assigned
    // to it.
    return status === ACTIVE || (status === INACTIVE && !this.assignEmployees().length);
  }

  protected disableEmployeeButton(): boolean {
    return !this.controls.job.value || this.controls.positionStatus.value === INACTIVE || this.hasEmployeeError();
  }

  protected emitSave(): void {
    const positionsPayload = this.positionPayload();
    const { structureId, parentStructureNodeId, jobOrgUnitId: orgUnitId } = positionsPayload;
    this.savePayloadEmitter.emit({
      jobNodePayload: { structureId, parentStructureNodeId, orgUnitId },
      positionsPayload,
      employee: this.employeePayload(),
    });
  }
}
