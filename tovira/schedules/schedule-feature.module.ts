import { NgModule } from '@angular/core';
import { PtaSharedModule } from '@tovira/time';
import { PlaSharedModule } from '@tovira/ui';

/** What the two schedule pages are made of. */
@NgModule({ exports: [PlaSharedModule, PtaSharedModule] })
export class ScheduleFeatureModule {}
