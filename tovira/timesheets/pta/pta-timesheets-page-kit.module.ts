import { NgModule } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The page kit for the timesheet screens. */
@NgModule({ imports: [PlaSharedModule] })
export class PtaTimesheetsPageKitModule {}
