import { Directive, inject, input, type OnChanges, type OnDestroy } from '@angular/core';
import { FormGroupDirective, type FormGroup } from '@angular/forms';

/** Adds the element's form group to the enclosing one under this name, as long as the element exists. */
@Directive({ selector: '[nestedForm]' })
export class NestedFormDirective implements OnChanges, OnDestroy {
  private readonly parent = inject(FormGroupDirective, { skipSelf: true });
  private leave?: () => void;

  readonly nestedForm = input.required<string>();
  readonly formGroup = input.required<FormGroup>();

  ngOnChanges(): void {
    this.leave?.();
    const [outer, name, group] = [this.parent.form, this.nestedForm(), this.formGroup()];
    let isCurrent = true;
    // Runs after change detection, which has already read the enclosing form's validity.
    queueMicrotask(() => isCurrent && outer.setControl(name, group));
    this.leave = () => {
      isCurrent = false;
      queueMicrotask(() => outer.controls[name] === group && outer.removeControl(name));
    };
  }

  ngOnDestroy(): void {
    this.leave?.();
  }
}
