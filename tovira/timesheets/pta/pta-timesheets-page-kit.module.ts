import { NgModule } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

/** The page kit, as the timesheet screens use it. */
@NgModule({ imports: [PlaSharedModule] })
export class PtaTimesheetsPageKitModule {}
