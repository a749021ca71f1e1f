import {
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  type OnChanges,
  type OnInit,
  type SimpleChanges,
} from '@angular/core';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { ZuvProgressCircular, ZuvStep, ZuvStepper } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import {
  ACTIVE,
  BS_ALL_POSITIONS,
  BS_STRUCTURES_LIST,
  BS_STRUCTURE_SETTINGS,
  BS_TREE_STRUCTURE,
  NEW_STRUCTURE_ID,
  PENDING,
  StructureNavigation,
  StructureProblem,
  StructureStatus,
  isStableStatus,
  type ActivationRequest,
  type RequestError,
  type Structure,
} from '../../core';
import { ErrorBannerComponent } from '../../shared';

export interface ListPollEvent {
  isPolling: boolean;
  isPaFlag: boolean;
}

export interface StructurePollEvent {
  flag: boolean;
  id: string;
  isBsApiFlag: boolean;
  /** Polls the positions side from now on. */
  bsToPaTransition?: boolean;
}

/** Guides a company from the activation to its first position. After that, it links to structures and positions. */
@Component({
  selector: 'bs-pa-home',
  imports: [ErrorBannerComponent, PlaForms, PlaSharedModule, ZuvProgressCircular, ZuvStep, ZuvStepper],
  templateUrl: './home-page.component.html',
  styleUrl: '../../shared/page.css',
  styles: `
    .headline {
      font-size: min(1.5rem, 8vw);
    }

    .pla-surface {
      margin: var(--zuv_ref_spacing_24) 0;
    }

    form {
      display: grid;
      justify-items: start;
      max-width: 24rem;
    }

    pla-form-item {
      width: 100%;
    }
  `,
})
export class HomePageComponent implements OnInit, OnChanges {
  protected readonly navigation = inject(StructureNavigation);

  readonly statusCode = input<string>();
  readonly activationStep = input<'none' | 'running' | 'paPending' | 'bsPending'>('none');
  readonly paSideError = input<RequestError | null>();
  readonly bsSideError = input<RequestError | null>();
  readonly structures = input<Structure[]>();
  readonly structuresPostGeneration = input<Structure[]>();
  readonly structureId = input('');
  readonly hasError = input(false);
  readonly canView = input(false);
  readonly canAddEditBSTree = input(false);

  readonly emitActivateTenentEvent = output<ActivationRequest>();
  /** True after an error. */
  readonly emitTenantsStructureGenerationEvent = output<boolean>();
  readonly pollBsTreeEvent = output<ListPollEvent>();
  readonly pollPaStructureEvent = output<StructurePollEvent>();
  readonly refreshClickEvent = output<string>();
  /** True for the positions side. */
  readonly bspaRefreshSyncEvent = output<boolean>();

  protected readonly routes = { BS_ALL_POSITIONS, BS_STRUCTURES_LIST };
  protected readonly credentials = inject(NonNullableFormBuilder).group({
    username: ['', Validators.required],
    password: ['', Validators.required],
  });
  protected readonly showsCredentials = signal(false);

  protected readonly isActive = computed(() => this.statusCode() === ACTIVE);
  protected readonly hasFailed = computed(() => !!(this.paSideError() ?? this.bsSideError()));
  protected readonly hasWrongCredentials = computed(
    () => this.paSideError()?.type === StructureProblem.invalidCredentials,
  );
  protected readonly isActivating = computed(() => this.activationStep() === 'running' && !this.hasFailed());
  protected readonly isPending = computed(
    () =>
      this.activationStep().endsWith('Pending') || (this.activationStep() === 'none' && this.statusCode() === PENDING),
  );
  protected readonly unfinished = computed(() => this.structures()?.find(({ status }) => !isStableStatus(status)));
  protected readonly hasFailedGeneration = computed(
    () => this.unfinished()?.status === StructureStatus.GENERATIONFAILED,
  );
  /** The structure to which the first position is added. */
  protected readonly usable = computed(() => {
    const usable = this.structures()?.filter(
      ({ status }) => status === StructureStatus.DRAFT || status === StructureStatus.PUBLISHED,
    );
    return usable?.find(({ id }) => id === this.structureId()) ?? usable?.[0];
  });
  /** True if the server doesn't tell their number: nobody needs help with their first position then. */
  protected readonly hasPositions = computed(() => this.structures()?.some(({ positionCount }) => positionCount !== 0));

  ngOnInit(): void {
    if (this.isActive()) this.pollBsTreeEvent.emit({ isPolling: true, isPaFlag: true });
  }

  ngOnChanges(changes: SimpleChanges): void {
    if (changes['statusCode'] && this.isActive()) this.credentials.reset();
    if (!changes['structuresPostGeneration']) return;
    const generated = this.structuresPostGeneration()?.find(
      ({ status, isBsStructure }) => isBsStructure && status === StructureStatus.GENERATIONCOMPLETED,
    );
    if (generated) this.pollPaStructureEvent.emit({ flag: true, id: generated.id, isBsApiFlag: false });
  }

  protected activate(): void {
    if (this.credentials.invalid || this.isActivating()) return;
    const { username, password } = this.credentials.getRawValue();
    this.emitActivateTenentEvent.emit({ data: { statusCode: ACTIVE, username: username.trim(), password } });
  }

  /** The structure side is activated second. If it is unknown why the tenant is pending, that side is repeated. */
  protected replayActivation(): void {
    this.bspaRefreshSyncEvent.emit(this.activationStep() === 'paPending');
  }

  protected handleRefresh(event: string): void {
    this.refreshClickEvent.emit(event);
    if (this.isActive()) this.emitTenantsStructureGenerationEvent.emit(true);
  }

  protected openSettings(id = NEW_STRUCTURE_ID): void {
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id });
  }

  protected openTree(structureId: string): void {
    this.navigation.go(BS_TREE_STRUCTURE, { structureId });
  }
}
