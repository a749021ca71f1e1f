/*
 * Bundles pta's standalone components, directive and pipes into two modules, so that a template
 * gets a whole group by one import.
 */
import { CommonModule } from '@angular/common';
import { NgModule } from '@angular/core';
import { PtaEmployeeAvatarComponent, PtaEmployeeFullNameComponent } from './employees/pta-employee.components';
import { PtaErrorDetectionComponent } from './error/pta-error-detection.component';
import { PtaLocalizationNamePipe, PtaNormalizeCasePipe, PtaTimePipe, PtaTimeRangePipe } from './formats/pta.pipes';
import { PtaIfDirective } from './permissions/pta-if.directive';

/**
 * Angular exports a standalone component only if the module imports it too, so a new one belongs
 * in both lists.
 */
@NgModule({
  imports: [PtaEmployeeAvatarComponent, PtaEmployeeFullNameComponent, PtaErrorDetectionComponent],
  exports: [PtaEmployeeAvatarComponent, PtaEmployeeFullNameComponent, PtaErrorDetectionComponent],
})
export class PtaSharedModule {}

/**
 * `CommonModule` is passed on, so importers needn't import it themselves.
 */
@NgModule({
  imports: [CommonModule, PtaIfDirective, PtaLocalizationNamePipe, PtaNormalizeCasePipe, PtaTimePipe, PtaTimeRangePipe],
  exports: [CommonModule, PtaIfDirective, PtaLocalizationNamePipe, PtaNormalizeCasePipe, PtaTimePipe, PtaTimeRangePipe],
})
export class PtaCommonModule {}
