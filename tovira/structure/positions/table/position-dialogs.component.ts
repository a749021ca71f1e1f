import { Component, effect, inject, input, output, untracked } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaDatePipe } from '@tovira/ui';
import { FormOpener } from '@tovira/ui/forms';
import { isoDay } from '@tovira/ui/formats/local-days';
import { ActionMenuService } from '@tovira/ui/option-selector';
import { StructureRulesService, StructureStatus, type MovementValidation, type PositionRow } from '../../core';
import type { Incumbents, RowAction, RowActionRequest } from '../list-events';
import type { RowMenuRequest } from './position-row.components';

const isProposed = ({ effectivePeriod }: PositionRow) => effectivePeriod.start > isoDay();

/** The row menu of a position table, and the dialogs that open from it and from the cells. */
@Component({ selector: 'bs-pa-position-dialogs', template: '' })
export class PositionDialogsComponent {
  private readonly structureRulesService = inject(StructureRulesService);
  private readonly dialogs = inject(DialogService);
  private readonly menus = inject(ActionMenuService);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);

  readonly canChange = input(false);
  readonly canEditVersions = input(false);
  readonly structureStatus = input<StructureStatus>();
  readonly enableJobTypeColumn = input(false);
  readonly incumbents = input<Incumbents>({});
  /** The result of the check before a move. Each new value opens the move dialog. */
  readonly movePositionResponse = input<MovementValidation>();
  /** The user has chosen an action and, if necessary, confirmed it. */
  readonly actionChosen = output<RowActionRequest>();
  readonly deletionConfirmed = output<PositionRow>();
  readonly moveRequested = output<RowActionRequest>();
  readonly incumbentsRetried = output<PositionRow>();

  /** The row whose move is being checked. Meanwhile the user may have opened the menu of another row. */
  private rowToMove?: PositionRow;

  constructor() {
    effect(() => {
      const answer = this.movePositionResponse();
      if (answer) untracked(() => void this.askBeforeMove(answer));
    });
  }

  async openPopover({ row, isVersion }: RowMenuRequest): Promise<void> {
    const entries = isVersion ? this.versionEntries(row) : this.positionEntries();
    const action = await this.menus.show({
      title: row.title,
      menuOptions: entries.map(({ value, label }) => ({
        uid: value,
        title: this.translation.instant(label),
        isDestructive: value === 'deletePosition' || value === 'deletePositionVersion',
      })),
    });
    if (action) await this.run(action, row);
  }

  openEmployeeModal(row: PositionRow): void {
    const load = () => import('./employee-list.component').then(file => file.EmployeeListComponent);
    void this.forms.open(load, {
      positionName: row.title,
      showsJobType: this.enableJobTypeColumn(),
      incumbents: this.incumbents,
      retry: () => this.incumbentsRetried.emit(row),
    });
  }

  async openPathModal(row: PositionRow): Promise<void> {
    const question = {
      header: 'cxhr.positionStructure.pathLabel',
      message: (row.path ?? '').replaceAll('/', ' / '),
      confirm: 'cxhr.positionStructure.positions.showInStructure',
      cancel: 'pellora.CloseButton',
    };
    if (await this.dialogs.confirm(question)) this.actionChosen.emit({ row, action: 'PathValidation' });
  }

  private async run(action: RowAction, row: PositionRow): Promise<void> {
    if (action === 'deletePosition') {
      if (await this.confirmDeletion(row)) this.deletionConfirmed.emit(row);
    } else if (action === 'movePosition') {
      this.rowToMove = row;
      this.moveRequested.emit({ row, action });
    } else if (action !== 'deletePositionVersion' || (await this.confirmDeletionOfVersion(row))) {
      if (action === 'positionHistory') this.structureRulesService.setPositionName(row.title);
      this.actionChosen.emit({ row, action });
    }
  }

  private confirmDeletion(row: PositionRow): Promise<boolean> {
    const versionsMessage =
      this.structureStatus() === StructureStatus.DRAFT
        ? 'cxhr.positionStructure.positions.deletePositionsVersionMessage'
        : isProposed(row) && 'cxhr.positionStructure.positions.proposedPositionsDeleteMessage';
    const messages = [versionsMessage, 'cxhr.positionStructure.positions.deletePositionsMessage'].filter(Boolean);
    return this.dialogs.confirm(
      {
        header: 'cxhr.positionStructure.removeHeading',
        message: messages.map(key => this.translation.instant(key as string)).join('\n\n'),
        confirm: 'cxhr.positionStructure.removeLabel',
      },
      { name: `${row.title} (${row.positionNumber})` },
    );
  }

  private confirmDeletionOfVersion({ title: name, effectivePeriod }: PositionRow): Promise<boolean> {
    return this.dialogs.confirm(
      {
        header: 'cxhr.positionStructure.positions.deleteVersionHeading',
        message: 'cxhr.positionStructure.positions.deleteVersionMessage',
        confirm: 'cxhr.positionStructure.removeLabel',
      },
      { name, date: this.dates.transform(effectivePeriod.start) },
    );
  }

  private async askBeforeMove({ hasActiveEmployees }: MovementValidation): Promise<void> {
    const row = this.rowToMove!;
    if (hasActiveEmployees)
      return this.dialogs.show(
        this.translation.instant('cxhr.positionStructure.positions.movePositionConfirmationMessage'),
        this.translation.instant('cxhr.positionStructure.movePosition.employeeAssignedModalHeading'),
      );
    const isConfirmed = await this.dialogs.confirm({
      header: 'cxhr.positionStructure.movePosition.confirmMovePositionHeading',
      message: 'cxhr.positionStructure.movePosition.confirmationMessageWhenFutureDatedEmployeesPresent',
      confirm: 'cxhr.positionStructure.movePosition.confirmButton',
    });
    if (isConfirmed) this.actionChosen.emit({ row, action: 'movePosition' });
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

  /** A version that has started can't be deleted: it is part of the history. */
  private versionEntries(row: PositionRow): { value: RowAction; label: string }[] {
    const view = { value: 'viewPosition', label: 'cxhr.positionStructure.cardListPage.view' } as const;
    const edit = { value: 'editPosition', label: 'cxhr.positionStructure.positions.editVersion' } as const;
    const remove = { value: 'deletePositionVersion', label: 'cxhr.positionStructure.removeLabel' } as const;
    if (!this.canChange() || !isProposed(row)) return [view];
    return this.canEditVersions() ? [view, edit, remove] : [view, remove];
  }
}
