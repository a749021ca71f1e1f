/*
 * Lays out a longer form with rows, columns and several selects. Only the employee type is bound
 * to the form group; the other inputs keep what is entered to themselves. The choices of each
 * select come from numbered, which turns a list of names into options with an id and a name.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { ZuvSelect, ZuvSelectOption } from '@bindings/generated/elements';
import { PlaForms } from '@tovira/ui';

/**
 * The id is the position in the list, counted from 0: 'New Hire' gets 0, 'Rehire' 1 and
 * 'Promotion' 2. A name inserted in the middle shifts the ids after it, so append new names if ids
 * are kept anywhere.
 */
const numbered = (...names: string[]) => names.map((name, id) => ({ id, name }));

/** Shows how a longer form is laid out; it is never sent. */
@Component({
  selector: 'pla-employee-recipe-form',
  imports: [PlaForms, ZuvSelect, ZuvSelectOption],
  template: `
    <pla-form title="New Employee" subtitle="Recipe Example" hideSubmitButton>
      <form [formGroup]="form">
        <pla-form-row>
          <pla-form-col>
            <pla-form-item>
              <zuv-label>First name</zuv-label>
              <zuv-input />
            </pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <pla-form-item>
              <zuv-label>Last name</zuv-label>
              <zuv-input />
            </pla-form-item>
          </pla-form-col>
        </pla-form-row>
        <pla-form-item>
          <zuv-label>Hire type</zuv-label>
          <zuv-select>
            @for (option of hireTypes; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Employee type</zuv-label>
          <zuv-select formControlName="eeType">
            @for (option of employeeTypes; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
        <pla-form-row>
          <pla-form-col>
            <pla-form-item>
              <zuv-label>Phone type</zuv-label>
              <zuv-select>
                @for (option of phoneTypes; track $index) {
                  <zuv-select-option [value]="option.id" [label]="option.name" />
                }
              </zuv-select>
            </pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <pla-form-item>
              <zuv-label>Phone number</zuv-label>
              <zuv-input type="tel" />
            </pla-form-item>
          </pla-form-col>
        </pla-form-row>
        <pla-form-item>
          <zuv-label>Office location</zuv-label>
          <zuv-select>
            @for (option of officeLocations; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
        <pla-form-item>
          <zuv-label>Country</zuv-label>
          <zuv-select>
            @for (option of countries; track $index) {
              <zuv-select-option [value]="option.id" [label]="option.name" />
            }
          </zuv-select>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class EmployeeRecipeForm {
  /**
   * Null means nothing chosen yet; it cannot be 0, which is the id of 'Part-time'. The control
   * inherits updateOn from the group, so its value and validity change when the field loses focus
   * and not at the moment of choosing.
   */
  readonly form = new FormGroup({ eeType: new FormControl<number | null>(null) }, { updateOn: 'blur' });
  /**
   * Ids start again at 0 in each list, so an id has a meaning only together with its list: 1 is
   * 'Rehire' here, 'Full-time' among the employee types and 'Canada' among the countries.
   */
  readonly hireTypes = numbered('New Hire', 'Rehire', 'Promotion');
  readonly employeeTypes = numbered('Part-time', 'Full-time', 'Temp');
  readonly phoneTypes = numbered('Home', 'Mobile', 'Work');
  readonly officeLocations = numbered('Main Campus', 'Riverside');
  readonly countries = numbered('United States', 'Canada');
}
