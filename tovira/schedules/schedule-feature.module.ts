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

/** What the schedule pages are made of. They import single parts of it, so that each loads only what it shows. */
@NgModule({ imports: COMPONENTS, exports: [COMPONENTS, PlaSharedModule, PtaScheduleComponentsModule, PtaSharedModule] })
export class ScheduleFeatureModule {}
