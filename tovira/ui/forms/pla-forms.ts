import { ReactiveFormsModule } from '@angular/forms';
import { ZuvFormControls } from '@bindings/forms';
import {
  ZuvCheckbox,
  ZuvInput,
  ZuvLabel,
  ZuvRadioButton,
  ZuvRadioGroup,
  ZuvSwitch,
  ZuvTextarea,
} from '@bindings/generated/elements';
import { DateInputComponent, DateRangeInputComponent } from './date-inputs';
import { DateLimitDirective } from './date-limit.directive';
import { DatePickerComponent } from './date-picker.component';
import { DatetimePickerComponent } from './datetime-picker.component';
import { FileSelectComponent } from './file-select.component';
import { FormItemComponent } from './form-item.component';
import { FormColComponent, FormRowComponent } from './form-layout';
import { FormMessagesDirective } from './form-messages.directive';
import { FormComponent } from './form.component';
import { NestedFormDirective } from './nested-form.directive';
import { CurrencyInputComponent, DecimalInputComponent, PercentInputComponent } from './numeric-inputs';
import { SelectComponent } from './select.component';
import { WhenLoadedDirective } from './when-loaded.directive';

/** Import this in components with a form. Only what the template uses is added to the bundle. */
export const PlaForms = [
  ReactiveFormsModule,
  ZuvFormControls,
  ZuvCheckbox,
  ZuvInput,
  ZuvLabel,
  ZuvRadioButton,
  ZuvRadioGroup,
  ZuvSwitch,
  ZuvTextarea,
  CurrencyInputComponent,
  DateInputComponent,
  DateLimitDirective,
  DatePickerComponent,
  DateRangeInputComponent,
  DatetimePickerComponent,
  DecimalInputComponent,
  FileSelectComponent,
  FormColComponent,
  FormComponent,
  FormItemComponent,
  FormMessagesDirective,
  FormRowComponent,
  NestedFormDirective,
  PercentInputComponent,
  SelectComponent,
  WhenLoadedDirective,
] as const;
