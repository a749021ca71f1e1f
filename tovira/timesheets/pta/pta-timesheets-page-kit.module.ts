import { NgModule } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** Ionic for the timesheet screens. */
@NgModule({ imports: [PlaSharedModule] })
export class PtaTimesheetsPageKitModule {}
