import { NgTemplateOutlet } from '@angular/common';
import { ZuvChip, ZuvChipGroup, ZuvInputContainer, ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ConfirmDialogComponent, ErrorBannerComponent, LocalisedTextModalComponent } from '../shared';
import { AssignEmployeeFteOnPositionComponent } from './employees/assign-employee-fte-on-position.component';
import { NumericInputDirective } from './employees/numeric-input.directive';

/** What "position-form.html" needs. */
export const PositionFormParts = [
  AssignEmployeeFteOnPositionComponent,
  ConfirmDialogComponent,
  ErrorBannerComponent,
  LocalisedTextModalComponent,
  NgTemplateOutlet,
  NumericInputDirective,
  PlaForms,
  PlaSharedModule,
  ZuvChip,
  ZuvChipGroup,
  ZuvInputContainer,
  ZuvSelect,
  ZuvSelectOption,
] as const;
