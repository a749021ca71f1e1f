import {
  ChangeDetectorRef,
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { ZuvDataTable, ZuvMenu, ZuvMenuItem, ZuvProgressCircular } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { isoDay } from '@tovira/ui/formats/local-days';
import {
  APPROVED,
  StructureRulesService,
  StructureStatus,
  type MovementValidation,
  type PositionRow,
} from '../../core';
import { ConfirmDialogComponent, ErrorBannerComponent } from '../../shared';
import type { Incumbents, RowAction, RowActionRequest } from '../list-events';
import type { RowMenuRequest } from './position-row.components';

const isProposed = ({ effectivePeriod }: PositionRow) => effectivePeriod.start > isoDay();

/** The row menu of a position table, and the dialogs that it and the cells open. */
@Component({
  selector: 'bs-pa-position-dialogs',
  imports: [
    ConfirmDialogComponent,
    ErrorBannerComponent,
    PlaSharedModule,
    ZuvDataTable,
    ZuvMenu,
    ZuvMenuItem,
    ZuvProgressCircular,
  ],
  templateUrl: './position-dialogs.component.html',
  styleUrl: './position-dialogs.component.css',
})
export class PositionDialogsComponent {
  private readonly structureRulesService = inject(StructureRulesService);
  private readonly changeDetector = inject(ChangeDetectorRef);

  readonly canChange = input(false);
  readonly canEditVersions = input(false);
  readonly structureStatus = input<StructureStatus>();
  readonly enableJobTypeColumn = input(false);
  readonly incumbents = input<Incumbents>({});
  /** Each answer opens the move dialog. */
  readonly movePositionResponse = input<MovementValidation>();
  /** Chosen and, where that is asked for, confirmed. */
  readonly actionChosen = output<RowActionRequest>();
  readonly deletionConfirmed = output<PositionRow>();
  readonly moveRequested = output<RowActionRequest>();
  readonly incumbentsRetried = output<PositionRow>();

  private readonly menuPopover = viewChild.required<unknown, ElementRef<HTMLZuvMenuElement>>('menuPopover', {
    read: ElementRef,
  });
  private readonly employeeModal = viewChild.required<ConfirmDialogComponent>('employeeModal');
  private readonly pathModal = viewChild.required<ConfirmDialogComponent>('pathModal');
  private readonly deletePositionModal = viewChild.required<ConfirmDialogComponent>('deletePositionModal');
  private readonly deleteVersionModal = viewChild.required<ConfirmDialogComponent>('deleteVersionModal');
  private readonly movePositionConfirmationModal = viewChild.required<ConfirmDialogComponent>('moveModal');

  protected readonly APPROVED = APPROVED;
  /** The row of the open menu or dialog. */
  protected readonly positionRowData = signal<PositionRow | undefined>(undefined);
  protected readonly menuEntries = signal<{ value: RowAction; label: string }[]>([]);
  /** Stays as it is while the dialog closes. */
  protected readonly hasActiveEmployees = signal(false);
  protected readonly deleteMessage = computed(() => {
    const row = this.positionRowData();
    const deleteProposedPosition = !!row && isProposed(row);
    if (this.structureStatus() === StructureStatus.DRAFT)
      return 'cxhr.positionStructure.positions.deletePositionsVersionMessage';
    return deleteProposedPosition ? 'cxhr.positionStructure.positions.proposedPositionsDeleteMessage' : '';
  });
  /** Other rows may be used while its move is being checked. */
  private rowToMove?: PositionRow;
  private presentedMenu?: HTMLZuvMenuElement;

  constructor() {
    afterRenderEffect(() => {
      const answer = this.movePositionResponse();
      if (!answer) return;
      this.hasActiveEmployees.set(answer.hasActiveEmployees);
      this.movePositionConfirmationModal().present();
    });
    inject(DestroyRef).onDestroy(() => void this.presentedMenu?.dismiss());
  }

  openPopover({ row, isVersion, event }: RowMenuRequest): void {
    this.positionRowData.set(row);
    this.menuEntries.set(isVersion ? this.versionEntries(row) : this.positionEntries());
    // The menu reads its entries when it is presented.
    this.changeDetector.detectChanges();
    this.presentedMenu = this.menuPopover().nativeElement;
    void this.presentedMenu.present(event, event.target as HTMLElement);
  }

  openEmployeeModal(row: PositionRow): void {
    this.positionRowData.set(row);
    this.employeeModal().present();
  }

  openPathModal(row: PositionRow): void {
    this.positionRowData.set(row);
    this.pathModal().present();
  }

  protected handleRowPopoverMenuSelection(action: RowAction, row: PositionRow): void {
    if (action === 'deletePosition') return this.deletePositionModal().present();
    if (action === 'deletePositionVersion') return this.deleteVersionModal().present();
    if (action === 'movePosition') {
      this.rowToMove = row;
      return this.moveRequested.emit({ row, action });
    }
    if (action === 'positionHistory') this.structureRulesService.setPositionName(row.title);
    this.actionChosen.emit({ row, action });
  }

  protected confirmFutureDatedEmployeesRemoval(): void {
    this.actionChosen.emit({ row: this.rowToMove!, action: 'movePosition' });
  }

  protected redirectToBusinessTree(row: PositionRow): void {
    this.pathModal().dismiss();
    this.actionChosen.emit({ row, action: 'PathValidation' });
  }

  private positionEntries(): { value: RowAction; label: string }[] {
    const history = {
      value: 'positionHistory',
      label: 'cxhr.positionStructure.positions.positionsHistoryTitle',
    } as const;
    if (!this.canChange()) return [history];
    return [
      { value: 'movePosition', label: 'cxhr.positionStructure.movePosition.movePositionLabel' },
      history,
      { value: 'deletePosition', label: 'cxhr.positionStructure.positions.deleteText' },
    ];
  }

  /** A version that has begun is part of the record. */
  private versionEntries(row: PositionRow): { value: RowAction; label: string }[] {
    const view = { value: 'viewPosition', label: 'cxhr.positionStructure.cardListPage.view' } as const;
    const edit = { value: 'editPosition', label: 'cxhr.positionStructure.positions.editVersion' } as const;
    const remove = { value: 'deletePositionVersion', label: 'cxhr.positionStructure.removeLabel' } as const;
    if (!this.canChange() || !isProposed(row)) return [view];
    return this.canEditVersions() ? [view, edit, remove] : [view, remove];
  }
}
