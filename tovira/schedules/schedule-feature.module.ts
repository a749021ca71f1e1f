import { NgModule } from '@angular/core';
import { PtaSharedModule } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { PtaScheduleComponentsModule } from './pta/pta-schedule-components.module';
import { PtaScheduleHeaderComponent } from './pta/pta-schedule-header.component';
import { PtaScheduleListsComponent } from './pta/pta-schedule-lists.component';
import { PtaTeamScheduleComponent, PtaTeamScheduleHeaderComponent } from './pta/pta-team-schedule.components';

const COMPONENTS = [
  PtaScheduleHeaderComponent,
  PtaScheduleListsComponent,
  PtaTeamScheduleComponent,
  PtaTeamScheduleHeaderComponent,
];

/**
 * The components of the schedule pages. The pages import single ones instead, so that each loads only what it shows.
 */
@NgModule({ imports: COMPONENTS, exports: [COMPONENTS, PlaSharedModule, PtaScheduleComponentsModule, PtaSharedModule] })
export class ScheduleFeatureModule {}
