/*
 * Gathers the schedule's dialogs, lists, toolbar and shift swap components in one NgModule, so
 * that whoever imports it can use all their selectors without naming each class. It has no
 * providers or declarations, as the components are standalone.
 */
import { NgModule } from '@angular/core';
import { PtaScheduleDetailsDialogComponent } from './pta-schedule-details-dialog.component';
import { PtaShiftSwapCoworkerFilterComponent } from './swap/pta-shift-swap-coworker-filter.component';
import { PtaShiftSwapCoworkerListComponent } from './swap/pta-shift-swap-coworker-list.component';
import { PtaShiftSwapRequestComponent } from './swap/pta-shift-swap-request.component';
import { PtaShiftSwapSelectCoworkerComponent } from './swap/pta-shift-swap-select-coworker.component';
import { PtaShiftSwapSideBySideComponent } from './swap/pta-shift-swap-side-by-side.component';
import { PtaBillboardShiftsModal } from './week/pta-billboard-shifts.modal';
import { PtaDateRangeToolbarComponent } from './week/pta-date-range-toolbar.component';
import { PtaEmployeeScheduleModal } from './week/pta-employee-schedule.modal';
import { PtaMyScheduleListComponent } from './week/pta-my-schedule-list.component';
import { PtaTeamScheduleListComponent } from './week/pta-team-schedule-list.component';

/**
 * This one list serves as both `imports` and `exports`, because an NgModule can export a
 * standalone component only if it imports it as well. A component added here gets both at once.
 */
const COMPONENTS = [
  PtaBillboardShiftsModal,
  PtaDateRangeToolbarComponent,
  PtaEmployeeScheduleModal,
  PtaMyScheduleListComponent,
  PtaScheduleDetailsDialogComponent,
  PtaShiftSwapCoworkerFilterComponent,
  PtaShiftSwapCoworkerListComponent,
  PtaShiftSwapRequestComponent,
  PtaShiftSwapSelectCoworkerComponent,
  PtaShiftSwapSideBySideComponent,
  PtaTeamScheduleListComponent,
];

@NgModule({ imports: COMPONENTS, exports: COMPONENTS })
export class PtaScheduleComponentsModule {}
