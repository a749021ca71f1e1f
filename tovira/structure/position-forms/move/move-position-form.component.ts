import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { FormArray, FormControl, FormGroup, FormRecord } from '@angular/forms';
import { ZuvInputContainer, ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import {
  COMP,
  LOC,
  StructureRulesService,
  type GroupedOrgUnits,
  type JobRecord,
  type MovePositionRequest,
  type OrgLevel,
  type OrgUnit,
  type OrgUnitGroup,
  type PathCheck,
  type PathCheckRequest,
  type PositionDetails,
  type Structure,
} from '../../core';
import { ConfirmDialogComponent, ErrorBannerComponent } from '../../shared';
import { SortOrgUnitPipe } from './sort-org-unit.pipe';

const NO_SELECTION = 'no-selection';
type Choice = OrgUnit | typeof NO_SELECTION | null;

/** Chooses the path to which a position is to move. Its host sends the requests. */
@Component({
  selector: 'bs-pa-move-position-form',
  imports: [
    ConfirmDialogComponent,
    ErrorBannerComponent,
    PlaForms,
    PlaSharedModule,
    SortOrgUnitPipe,
    ZuvInputContainer,
    ZuvSelect,
    ZuvSelectOption,
  ],
  templateUrl: './move-position-form.component.html',
  styleUrls: ['../../shared/page.css', '../position-form.css'],
})
export class MovePositionFormComponent implements OnChanges {
  private readonly structureDataService = inject(StructureRulesService);
  private readonly injector = inject(Injector);

  readonly businessStructureDetailsDto = input.required<Pick<Structure, 'orgTypeRules'>>();
  readonly groupedOrgUnitData = input.required<GroupedOrgUnits>();
  readonly masterCompanyData = input<readonly OrgUnitGroup[]>([]);
  readonly locationOrgUnits = input<readonly OrgUnit[]>();
  readonly allJobsData = input<readonly JobRecord[]>();
  readonly currentPositionData = input.required<PositionDetails>();
  /** The answer to the last `checkIfPathExistsEvent`. */
  readonly pathCheck = input<PathCheck>();
  readonly isBusy = input(false);
  /** Both requests leave `structureId` to the host. */
  readonly checkIfPathExistsEvent = output<PathCheckRequest>();
  readonly confirmPositionMovement = output<MovePositionRequest>();
  /** The id of a component company. */
  readonly locationUnitsFetchEvent = output<string>();
  /** A choice has changed, so what was asked about the path before no longer holds. */
  readonly pathChangeEvent = output();
  readonly cancelEvent = output();

  private readonly confirmation = viewChild.required(ConfirmDialogComponent);
  private readonly errorBanner = viewChild.required<ElementRef<HTMLElement>>('errorBanner');

  protected readonly movePositionForm = new FormGroup({
    orgRules: new FormArray<FormRecord<FormControl<Choice>>>([]),
    job: new FormControl<JobRecord | null>(null),
  });
  protected readonly LOC = LOC;
  protected readonly COMP = COMP;
  protected readonly defaultSelectOptionLabel = 'cxhr.positionStructure.defaultOptionLabel';
  protected readonly defaultSelectOptionValue = NO_SELECTION;
  protected readonly isSameChoice = Object.is;
  protected orgTypesList: OrgLevel[] = [];
  /** In the order of `orgTypesList`. */
  protected readonly groupedOrgUnitMapped = computed(() => this.buildOrgUnitsDataMapAndSort());
  protected readonly newPath = signal('');
  protected readonly mandatoryFieldError = signal('');
  protected readonly missingField = signal<'job' | 'company' | null>(null);

  constructor() {
    this.movePositionForm.valueChanges.subscribe(() => {
      this.constructNewPathForMovingPosition();
      this.pathChangeEvent.emit();
    });
  }

  ngOnChanges({ businessStructureDetailsDto, pathCheck }: SimpleChanges): void {
    if (businessStructureDetailsDto) this.setupFormAndOrgTypeList();
    if (!pathCheck || !this.pathCheck()) return;
    if (this.pathCheck()!.isSamePath) this.raise('cxhr.positionStructure.movePosition.samePath');
    else this.confirmation().present();
  }

  protected checkForDefaultSelectOption({ orgTypeCode }: OrgLevel): boolean {
    return orgTypeCode !== COMP;
  }

  protected onSubmit(): void {
    if (this.isBusy()) return;
    const job = this.movePositionForm.controls.job.value;
    const isCompPresent = this.choices().some(({ orgTypeCode }) => orgTypeCode === COMP);
    this.missingField.set(!job ? 'job' : isCompPresent ? null : 'company');
    if (!job || !isCompPresent) {
      this.raise('cxhr.positionStructure.requiredFieldError');
      return;
    }
    this.mandatoryFieldError.set('');
    this.checkIfPathExistsEvent.emit({
      orderedOrgUnitIds: this.getAllSelectedOrgUnits(),
      newJobOrgUnitId: job.jobOrgUnitId,
      structureId: '',
      existingJobNodeId: this.currentPositionData().jobStructureNodeId,
    });
  }

  protected confirmMovePosition(): void {
    this.confirmPositionMovement.emit({
      orderedOrgUnitIds: this.getAllSelectedOrgUnits(),
      jobOrgUnitId: this.movePositionForm.controls.job.value?.jobOrgUnitId ?? '',
      structureId: '',
      positionId: this.currentPositionData().positionId,
    });
  }

  private setupFormAndOrgTypeList(): void {
    const levels = this.structureDataService.mapBusinessRules(this.businessStructureDetailsDto().orgTypeRules);
    this.orgTypesList = this.structureDataService.filterOrgTypesOnMovePosition(levels);
    const { orgRules } = this.movePositionForm.controls;
    orgRules.clear({ emitEvent: false });
    for (const level of this.orgTypesList) {
      const control = new FormControl<Choice>(this.checkForDefaultSelectOption(level) ? NO_SELECTION : null);
      orgRules.push(new FormRecord({ [level.orgTypeCode]: control }), { emitEvent: false });
    }
    const controlOf = (code: string) => orgRules.controls.find(group => group.contains(code))?.controls[code];
    const location = controlOf(LOC);
    // Locations belong to their company.
    controlOf(COMP)?.valueChanges.subscribe(company => {
      if (!location || !company || company === NO_SELECTION) return;
      location.setValue(NO_SELECTION);
      this.locationUnitsFetchEvent.emit(company.orgUnitId);
    });
  }

  private buildOrgUnitsDataMapAndSort(): OrgUnitGroup[] {
    const { orgTypeRules } = this.businessStructureDetailsDto();
    const codes = this.structureDataService.mapBusinessRules(orgTypeRules).map(({ orgTypeCode }) => orgTypeCode);
    return this.structureDataService
      .buildOrgUnitsData(this.groupedOrgUnitData().groupedOrgUnits, orgTypeRules)
      .sort((a, b) => codes.indexOf(a.orgTypeCode) - codes.indexOf(b.orgTypeCode));
  }

  private choices(): (OrgUnit & { orgTypeCode: string })[] {
    return this.movePositionForm.controls.orgRules
      .getRawValue()
      .flatMap(group => Object.entries(group))
      .flatMap(([orgTypeCode, unit]) => (unit && unit !== NO_SELECTION ? [{ ...unit, orgTypeCode }] : []));
  }

  private constructNewPathForMovingPosition(): void {
    const names = this.choices().map(({ orgTypeCode, orgUnitName }, index) =>
      index && orgTypeCode === LOC ? orgUnitName.split('-')[0] : orgUnitName,
    );
    const jobTitle = this.movePositionForm.controls.job.value?.jobTitle;
    if (names.length) this.newPath.set((jobTitle ? [...names, jobTitle] : names).join(' / '));
  }

  private getAllSelectedOrgUnits(): string[] {
    const master = this.masterCompanyData()[0]?.orgUnits.slice(0, 1) ?? [];
    return [...master, ...this.choices()].map(({ orgUnitId }) => orgUnitId);
  }

  private raise(message: string): void {
    this.mandatoryFieldError.set(message);
    afterNextRender(() => this.errorBanner().nativeElement.scrollIntoView?.({ block: 'center' }), {
      injector: this.injector,
    });
  }
}
