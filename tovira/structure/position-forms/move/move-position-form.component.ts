/*
 * Offers one select for each org level of the structure and one for the job, and turns the choices
 * into a move request. `ngOnInit` creates the level controls from `orgTypesList`, so the required
 * inputs must be set by then. The emitted ids and the displayed path both come from `choices` and
 * therefore agree in order. Choosing a company resets the location and asks the container for that
 * company's locations, which return through `locationOrgUnits`.
 */
import { Component, computed, inject, input, output, signal, type OnInit } from '@angular/core';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { distinctUntilChanged } from 'rxjs';
import {
  COMP,
  LOC,
  StructureRulesService,
  type GroupedOrgUnits,
  type JobRecord,
  type MovePositionRequest,
  type NodeSummary,
  type OrgLevel,
  type OrgUnit,
  type OrgUnitGroup,
  type PositionDetails,
  type Structure,
} from '../../core';
import { JobOptionsPipe } from '../job-options.pipe';
import { NO_SELECTION, OrgUnitOptionsPipe } from './org-unit-options.pipe';

/**
 * Null is an empty required level, `NO_SELECTION` an optional level that is left out. `choices`
 * skips both.
 */
type Choice = OrgUnit | typeof NO_SELECTION | null;

/** Here the user chooses where to move a position. The container sends the requests. */
@Component({
  selector: 'bs-pa-move-position-form',
  imports: [JobOptionsPipe, OrgUnitOptionsPipe, PlaForms, PlaSharedModule],
  templateUrl: './move-position-form.component.html',
  styleUrls: ['../../shared/page.css', '../position-form.css'],
})
export class MovePositionFormComponent implements OnInit {
  private readonly structureDataService = inject(StructureRulesService);

  readonly businessStructureDetailsDto = input.required<Pick<Structure, 'orgTypeRules'>>();
  readonly groupedOrgUnitData = input.required<GroupedOrgUnits>();
  readonly masterCompanyData = input<readonly OrgUnitGroup[]>([]);
  readonly locationOrgUnits = input<readonly OrgUnit[]>();
  readonly allJobsData = input<readonly JobRecord[]>();
  readonly currentPositionData = input.required<PositionDetails>();
  readonly nodeSummaryData = input<NodeSummary>();
  /** Without `structureId`, which the container adds. */
  readonly confirmPositionMovement = output<MovePositionRequest>();
  /** The id of a component company. */
  readonly locationUnitsFetchEvent = output<string>();

  /**
   * Starts empty because the levels are known only once the inputs are set.
   */
  protected readonly orgRules = new FormRecord<FormControl<Choice>>({});
  protected readonly movePositionForm = new FormGroup({
    orgRules: this.orgRules,
    job: new FormControl<JobRecord | null>(null, Validators.required),
  });
  protected readonly COMP = COMP;
  protected readonly orgTypesList = computed(() =>
    this.structureDataService.filterOrgTypesOnMovePosition(
      this.structureDataService.mapBusinessRules(this.businessStructureDetailsDto().orgTypeRules),
    ),
  );
  private readonly groupedOrgUnitMapped = computed(() =>
    this.structureDataService.buildOrgUnitsData(
      this.groupedOrgUnitData().groupedOrgUnits,
      this.businessStructureDetailsDto().orgTypeRules,
    ),
  );
  protected readonly newPath = signal('');

  ngOnInit(): void {
    // Only the company is required. The other levels start as left out, so an untouched form isn't
    // blocked by them.
    for (const { orgTypeCode } of this.orgTypesList())
      this.orgRules.addControl(
        orgTypeCode,
        orgTypeCode === COMP ? new FormControl(null, Validators.required) : new FormControl(NO_SELECTION),
      );
    // Subscribed after the controls were added, because each `addControl` emits a value change
    // too.
    this.movePositionForm.valueChanges.subscribe(() => this.constructNewPathForMovingPosition());
    // Null if the structure has no location level; a change of company then requests nothing.
    const location = this.orgRules.get(LOC);
    // The locations depend on the company.
    this.orgRules
      .get(COMP)
      ?.valueChanges.pipe(distinctUntilChanged())
      .subscribe((company: Choice) => {
        if (!location || !company || company === NO_SELECTION) return;
        // The chosen location belongs to the previous company, so it must not survive the change.
        location.setValue(NO_SELECTION);
        this.locationUnitsFetchEvent.emit(company.orgUnitId);
      });
  }

  /**
   * For locations, the empty list means that no company is chosen yet, while undefined means that
   * they are still loading.
   */
  protected optionsOf({ orgTypeCode }: OrgLevel): readonly OrgUnit[] | undefined {
    // Locations are loaded for a company.
    if (orgTypeCode === LOC) return this.orgRules.value[COMP] ? this.locationOrgUnits() : [];
    return this.groupedOrgUnitMapped().find(group => group.orgTypeCode === orgTypeCode)?.orgUnits;
  }

  protected onSubmit(): void {
    if (this.movePositionForm.invalid) return;
    // At most one master unit leads the ids. With master M, company C, no location and department
    // D, the result is M, C, D.
    const master = this.masterCompanyData()[0]?.orgUnits.slice(0, 1) ?? [];
    this.confirmPositionMovement.emit({
      orderedOrgUnitIds: [...master, ...this.choices()].map(({ orgUnitId }) => orgUnitId),
      jobOrgUnitId: this.movePositionForm.controls.job.value!.jobOrgUnitId,
      structureId: '',
      positionId: this.currentPositionData().positionId,
    });
  }

  /** In the order of the levels. */
  private choices(): (OrgUnit & { orgTypeCode: string })[] {
    return this.orgTypesList().flatMap(({ orgTypeCode }) => {
      const unit = this.orgRules.controls[orgTypeCode].value;
      return unit && unit !== NO_SELECTION ? [{ ...unit, orgTypeCode }] : [];
    });
  }

  /**
   * A location below another level is cut at its first hyphen: "North", "L01-East" and the job
   * "Clerk" give "North / L01 / Clerk". As the first level, it keeps its full name.
   */
  private constructNewPathForMovingPosition(): void {
    const names = this.choices().map(({ orgTypeCode, orgUnitName }, index) =>
      index && orgTypeCode === LOC ? orgUnitName.split('-')[0] : orgUnitName,
    );
    const jobTitle = this.movePositionForm.controls.job.value?.jobTitle;
    if (names.length) this.newPath.set((jobTitle ? [...names, jobTitle] : names).join(' / '));
  }
}
