import { Component, computed, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import type { Observable, Subscription } from 'rxjs';
import {
  ACTIVE,
  BS_POSITIONS,
  MAST,
  type GroupedOrgUnits,
  type MovePositionRequest,
  type OrgUnit,
  type PathCheck,
  type PathCheckRequest,
  type SavedPosition,
} from '../../core';
import { PositionFormBannersComponent } from '../position-form-banners.component';
import { PositionPage, flagOf, type Failure } from '../position-page';
import { MovePositionFormComponent } from './move-position-form.component';

/** A request that only this page needs, and so has no slice. An empty answer is a failure. */
class Call<Answer> {
  readonly answer = signal<Answer | undefined>(undefined);
  readonly isRunning = signal(false);
  readonly hasFailed = signal(false);
  readonly failure: Failure = [this.hasFailed, () => this.repeat?.()];
  private repeat?: () => void;
  private running?: Subscription;

  send(request: Observable<Answer | null>, then?: (answer: Answer) => void): void {
    this.drop();
    this.repeat = () => this.send(request, then);
    this.isRunning.set(true);
    const end = (answer: Answer | null) => {
      this.isRunning.set(false);
      this.hasFailed.set(!answer);
      if (!answer) return;
      this.answer.set(answer);
      then?.(answer);
    };
    this.running = request.subscribe({ next: end, error: () => end(null) });
  }

  drop(): void {
    this.running?.unsubscribe();
    this.answer.set(undefined);
    this.isRunning.set(false);
    this.hasFailed.set(false);
  }
}

@Component({
  selector: 'bs-pa-move-position-container',
  imports: [MovePositionFormComponent, PlaSharedModule, PositionFormBannersComponent],
  template: `
    <wr2-page
      pageTitle="cxhr.positionStructure.movePosition.movePositionLabel"
      contentPadding
      overrideBackButton
      (backButtonClicked)="leave()">
      <div class="page narrow">
        <bs-pa-position-form-banners
          [hasError]="hasError()"
          [isDraft]="isDraft()"
          [notificationStatus]="notificationStatus()"
          (refreshClickEvent)="handlerefreshClickEvent()" />
        @let details = structure();
        @let units = orgUnits.answer();
        @let position = currentPositionData();
        @if (!canChangePositions() && !rightsError()) {
          <pla-list-placeholder icon="lock">{{
            'cxhr.positionStructure.addEditPosition.noPermission' | translate
          }}</pla-list-placeholder>
        } @else if (canChangePositions() && details && units && position) {
          <bs-pa-move-position-form
            [businessStructureDetailsDto]="details"
            [groupedOrgUnitData]="units"
            [masterCompanyData]="masterCompanyData()"
            [locationOrgUnits]="locations.answer()"
            [allJobsData]="allJobsData()"
            [currentPositionData]="position"
            [pathCheck]="pathCheck.answer()"
            [isBusy]="pathCheck.isRunning() || isMoving()"
            (locationUnitsFetchEvent)="locations.send(positionsApiService.getLocationOrgUnits($event))"
            (pathChangeEvent)="forgetPath()"
            (checkIfPathExistsEvent)="checkPath($event)"
            (confirmPositionMovement)="movePosition($event)"
            (cancelEvent)="leave()" />
        } @else if (!hasError()) {
          <pla-list-spinner />
        }
      </div>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
})
export class MovePositionContainerComponent extends PositionPage implements OnDestroy {
  private readonly effectiveDate = this.commonDataService.effectiveDateForMovePosition$.value;

  protected readonly currentPositionData = toSignal(this.loadPosition());
  protected readonly allJobsData = toSignal(this.positionsFacade.getAllJobsData$(ACTIVE));
  protected readonly orgUnits = new Call<GroupedOrgUnits>();
  protected readonly locations = new Call<OrgUnit[]>();
  protected readonly pathCheck = new Call<PathCheck>();
  private readonly move = new Call<SavedPosition>();
  protected readonly isMoving = computed(() => this.move.isRunning() || !!this.move.answer());
  protected readonly masterCompanyData = computed(
    () => this.orgUnits.answer()?.groupedOrgUnits.filter(({ orgTypeCode }) => orgTypeCode === MAST) ?? [],
  );

  protected readonly failures: Failure[] = [
    [flagOf(this.positionsFacade.getPositionByIdError$()), () => this.loadPosition()],
    [flagOf(this.positionsFacade.getAllJobsError$()), () => this.positionsFacade.getAllJobsData$(ACTIVE)],
    ...[this.orgUnits, this.locations, this.pathCheck, this.move].map(({ failure }) => failure),
    ...this.commonFailures,
  ];

  constructor() {
    super();
    this.orgUnits.send(this.positionsApiService.getAllOrgUnits());
  }

  /** A move that is under way runs to its end. */
  ngOnDestroy(): void {
    for (const call of [this.orgUnits, this.locations, this.pathCheck]) call.drop();
    this.commonDataService.getEffectiveDateForMovePosition('');
  }

  /** Refresh must not repeat a move to a path that the form no longer shows. */
  protected forgetPath(): void {
    this.pathCheck.drop();
    if (this.move.hasFailed()) this.move.drop();
  }

  protected checkPath(request: PathCheckRequest): void {
    this.forgetPath();
    this.pathCheck.send(
      this.positionsApiService.validateIfPositionPathExists({ ...request, structureId: this.structureId }),
    );
  }

  protected movePosition(request: MovePositionRequest): void {
    if (this.isMoving()) return;
    const move$ = this.positionsApiService.saveMovePosition(
      { ...request, structureId: this.structureId },
      this.effectiveDate,
    );
    this.move.send(move$, moved => {
      if (this.destroyRef.destroyed) return;
      this.commonDataService.movedPositionName$.next(this.currentPositionData()!.title);
      this.goToPositions(moved);
    });
  }

  protected leave(): void {
    if (!this.isMoving()) this.navigation.back(BS_POSITIONS, this.params);
  }

  private loadPosition() {
    return this.positionsFacade.getCurrentPositionData$(
      this.params['positionId'],
      this.effectiveDate,
      this.localizationFlagEnabled,
    );
  }
}
