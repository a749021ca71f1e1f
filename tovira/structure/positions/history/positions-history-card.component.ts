/*
 * Shows the history records of a position under the headings of their years. Small helpers look at
 * a record's metaData to pick its kind, its wording, and whether and how its effective date
 * appears. The lists of event types above the class decide some of these cases, so a new type of
 * event has to be sorted into them where it belongs.
 */
import { Component, input } from '@angular/core';
import { ZuvStep } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import type { ChangeEventType, PositionHistoryRecord, PositionHistoryYear } from '../../core';
import { POSITION_STATUS_LABELS } from '../../shared';
import { CHANGE_EVENTS, OTHER_CHANGE } from './change-events';

const POSITION_CHANGES: ChangeEventType[] = [
  'CREATE_POSITION',
  'PUBLISH_POSITION',
  'MOVE_POSITION',
  'CREATE_POSITION_VERSION',
];
const EMPLOYEE_CHANGES: ChangeEventType[] = [
  'VACATE_EMPLOYEES',
  'ASSIGN_EMPLOYEES',
  'UPDATE_EMPLOYEES_FTE',
  'UPDATE_EMPLOYEES_JOB_TYPE',
];

/** A position's changes, year by year. */
@Component({
  selector: 'bs-pa-positions-history-card',
  imports: [PlaSharedModule, ZuvStep],
  templateUrl: './positions-history-card.component.html',
  styleUrl: './positions-history-card.component.css',
})
export class PositionsHistoryCardComponent {
  readonly positionRecords = input<PositionHistoryYear[]>([]);
  readonly enableEffectiveDateFeature = input(false);

  protected readonly statusLabels: Record<string, string | undefined> = POSITION_STATUS_LABELS;

  protected kindOf({ metaData }: PositionHistoryRecord) {
    // An event type without an entry gets OTHER_CHANGE, so the caller needs no check for
    // undefined.
    return CHANGE_EVENTS[metaData.changeEventType] ?? OTHER_CHANGE;
  }

  protected checkCreateAndPublishPosition({ metaData }: PositionHistoryRecord): boolean {
    return POSITION_CHANGES.includes(metaData.changeEventType);
  }

  /** Without the year of the heading. */
  protected effectiveDateFormat({ metaData }: PositionHistoryRecord, year: string | number) {
    // Under the heading 2025, the date 2025-01-06 appears without its year; under 2024 it gets the
    // long form. A missing date also gives longDate.
    return metaData.effectiveDate?.startsWith(String(year)) ? 'MMMM, d' : 'longDate';
  }

  protected shouldShowEffectiveDate({ metaData }: PositionHistoryRecord): boolean {
    return !!metaData.effectiveDate && EMPLOYEE_CHANGES.includes(metaData.changeEventType);
  }
}
