import { ZuvDateRangeValidator, ZuvDateRangeValueAccessor } from './date-range';
import { ZuvInputMaskFormValueDirective, ZuvInputMaskValueAccessor } from './input-mask';
import {
  ZuvBooleanValueAccessor,
  ZuvCheckboxGroupValueAccessor,
  ZuvNumericValueAccessor,
  ZuvSelectValueAccessor,
  ZuvSwitchValueAccessor,
  ZuvTextValueAccessor,
} from './value-accessors';

export * from './date-range';
export * from './input-mask';
export * from './value-accessor';
export * from './value-accessors';

/** For the `imports` of a component that puts `formControl`, `formControlName` or `ngModel` on the library's elements. */
export const ZuvFormControls = [
  ZuvTextValueAccessor,
  ZuvNumericValueAccessor,
  ZuvBooleanValueAccessor,
  ZuvSwitchValueAccessor,
  ZuvCheckboxGroupValueAccessor,
  ZuvSelectValueAccessor,
  ZuvDateRangeValueAccessor,
  ZuvDateRangeValidator,
  ZuvInputMaskValueAccessor,
  ZuvInputMaskFormValueDirective,
] as const;
