/*
 * Shows the positions of one chosen structure in a table and lets the user switch to another
 * structure. The parent holds the data: choices leave through outputs, and a new structure comes
 * back through the state inherited from the base class. That structure's id drives the dropdown
 * control and the request for org levels. A switch also raises a flag that makes the component
 * swallow the filter values that follow it, so a drawer reset doesn't count as a filter chosen by
 * the user.
 */
import { Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { PlaForms } from '@tovira/ui/forms';
import { SelectorMode } from '@tovira/ui/option-selector';
import { filter, map, startWith, switchMap, type Observable } from 'rxjs';
import {
  ALL_POSITIONS_TABLE_ID,
  AddStructureService,
  JOB,
  MAST,
  StructureRulesService,
  type PositionRow,
  type Structure,
  type StructureStatus,
} from '../../core';
import { ErrorBannerComponent } from '../../shared';
import type { OrgLevelOption, PositionFilterValues, RowActionRequest } from '../list-events';
import { PositionsTableBase, initializeColumns } from '../table/positions-table-base';
import { ScrollIntoViewDirective } from '../table/scroll-into-view.directive';
import { TABLE_IMPORTS } from '../table/table-imports';

/**
 * Translation keys per status. The map is partial: titleOf hands a status without an entry to the
 * translation service as it is.
 */
const STATUS_LABELS: Partial<Record<StructureStatus, string>> = {
  PUBLISHED: 'cxhr.positionStructure.cardListPage.publishStatus',
  DRAFT: 'cxhr.positionStructure.allPositions.draftStatus',
  DEACTIVATED: 'cxhr.positionStructure.cardListPage.deactivatedStatus',
};

@Component({
  selector: 'bs-pa-all-positions-table',
  imports: [ErrorBannerComponent, PlaForms, ScrollIntoViewDirective, TABLE_IMPORTS],
  templateUrl: './all-positions-table.component.html',
  styleUrl: '../table/list-page.css',
  styles: `
    .intro {
      margin: 0 0 var(--zuv_ref_spacing_16);
    }

    pla-select {
      max-inline-size: 26rem;
    }

    /* A phone needs the room for the positions. The field above already names the structure. */
    @media (width < 40rem) {
      .intro,
      zuv-data-table ::ng-deep zuv-data-table-header {
        display: none;
      }
    }
  `,
})
export class AllPositionsTableComponent extends PositionsTableBase {
  private readonly sharedDataService = inject(StructureRulesService);
  private readonly addStructureService = inject(AddStructureService);
  private readonly translation = inject(TranslationService);

  readonly structures = input<Structure[]>([]);
  readonly hasError = input(false);
  readonly canAddEditStructure = input(false);
  readonly isDownloading = input(false);
  readonly downloadPositionError = input(false);

  readonly structureChangeEvent = output<string>();
  readonly importStatusEvent = output<string>();
  readonly movePositionDataEvent = output<RowActionRequest>();
  readonly refreshClickEvent = output<string>();
  readonly allPositionRefreshEvent = output();
  readonly downloadPositionsClickEvent = output();
  readonly downloadRefreshClickEvent = output();
  readonly postionNodePathClickEvent = output<RowActionRequest>();
  readonly getIncumbentDataEmitter = output<PositionRow>();
  /** The user wants to load the incumbents again after a failure. */
  readonly incumbentErrorEmitter = output<PositionRow>();

  protected readonly tableId = ALL_POSITIONS_TABLE_ID;
  protected readonly positionsColumnNames = initializeColumns(
    'jobCode',
    'jobTitle',
    'positionNumber',
    'title',
    'fte',
    'startDate',
    'incumbents',
    'path',
    'status',
  );
  /**
   * Up from a change of structure until the next call of handleFilterValues, which takes it down
   * again.
   */
  protected readonly resetFilterFlag = signal(false);
  /**
   * Stays undefined as long as there is no structure, because the title needs both its name and
   * its status.
   */
  protected readonly structureTitleOnTableHeader = computed(() => {
    const structure = this.structure();
    return structure && this.titleOf(structure);
  });
  /**
   * A computed of its own, because it notifies its readers only when the id differs. A new
   * structure object with the same id therefore neither repeats the org level request nor rewrites
   * the dropdown control.
   */
  private readonly structureId = computed(() => this.structure()?.id);
  protected readonly structureControl = new FormControl<string | null>(null);
  protected readonly structureChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.structures().map(structure => ({ value: structure.id, label: { value: this.titleOf(structure) } })),
  }));
  /**
   * Waits for the first id, then loads the levels for each new one. switchMap drops the request of
   * the previous structure, so a late answer can't replace the options of the current one.
   */
  protected readonly orgLevelOptions = toSignal(
    toObservable(this.structureId).pipe(
      filter(Boolean),
      switchMap(structureId => this.getOrgLevelData(structureId)),
    ),
    { initialValue: [] },
  );

  constructor() {
    super();
    // Keeps the dropdown in step when the structure changes from outside. Null clears the
    // selection while there is no structure.
    effect(() => this.structureControl.setValue(this.structureId() ?? null));
  }

  /**
   * Order matters here: outputs call their listeners synchronously, so the flag and the sorting
   * have to be settled before the parent hears of the new structure.
   */
  protected handleStructureDropdownData(structureId: string): void {
    // Choosing the current structure again must stop here. Otherwise the flag would go up without
    // a change of structure, and the user's next filter values would be swallowed.
    if (structureId === this.structureId()) return;
    this.resetFilterFlag.set(true);
    this.resetSorting();
    this.structureChangeEvent.emit(structureId);
    this.importStatusEvent.emit(structureId);
  }

  /**
   * After a switch the first call only lowers the flag and emits nothing; the second call emits
   * its values through applyButtonClicked. Without a switch, the first call emits already.
   */
  protected handleFilterValues(values: PositionFilterValues): void {
    // After a reset the drawer emits empty values, which the new structure's query already has.
    if (this.resetFilterFlag()) this.resetFilterFlag.set(false);
    else this.applyButtonClicked.emit(values);
  }

  /**
   * A new order puts other rows on the current page, so the table goes back to the first one.
   */
  protected handleSort(key: string): void {
    this.checkSortClick(key);
    this.showFirstPage();
  }

  /**
   * Splits the row actions over two outputs: 'PathValidation' goes to the path click, and any
   * other action goes to the job node validation.
   */
  protected handleAction(request: RowActionRequest): void {
    if (request.action === 'PathValidation') this.postionNodePathClickEvent.emit(request);
    else this.validateJobNodeEvent.emit(request);
  }

  /**
   * A structure named "Sales" with status DRAFT becomes "Sales (…)", with the translated draft
   * label between the brackets. The table heading and the dropdown options both use this, so they
   * read the same.
   */
  private titleOf({ title, status }: Structure): string {
    return `${title} (${this.translation.instant(STATUS_LABELS[status] ?? status)})`;
  }

  /**
   * Turns the rules of a structure into filter options, leaving out the JOB and MAST types.
   * startWith stands last so that an empty list comes out at once and clears the options of the
   * previous structure. An answer without orgTypeRules is filtered out, which leaves that empty
   * list in place.
   */
  private getOrgLevelData(structureId: string): Observable<OrgLevelOption[]> {
    return this.addStructureService.getOrgTypeData$(structureId).pipe(
      map(({ orgTypeRules }) => orgTypeRules),
      filter(Boolean),
      map(rules =>
        this.sharedDataService
          .mapToviraRules(rules)
          .filter(({ orgTypeCode }) => orgTypeCode !== JOB && orgTypeCode !== MAST)
          .map(({ orgTypeCode, orgTypeTitle }) => ({ code: orgTypeCode, title: orgTypeTitle })),
      ),
      startWith([]),
    );
  }
}
