import { NgTemplateOutlet } from '@angular/common';
import { ZuvChip, ZuvChipGroup, ZuvInputContainer } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ErrorBannerComponent } from '../shared';
import { NumericInputDirective } from './employees/numeric-input.directive';
import { JobOptionsPipe } from './job-options.pipe';

/** The imports of `position-form.html`. */
export const PositionFormParts = [
  ErrorBannerComponent,
  JobOptionsPipe,
  NgTemplateOutlet,
  NumericInputDirective,
  PlaForms,
  PlaSharedModule,
  ZuvChip,
  ZuvChipGroup,
  ZuvInputContainer,
] as const;
