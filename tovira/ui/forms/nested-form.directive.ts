import { Directive, inject, input, type OnChanges, type OnDestroy } from '@angular/core';
import { FormGroupDirective, type FormGroup } from '@angular/forms';

/** Joins the element's form group to the enclosing one under a name, for as long as the element is there. */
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
    // After the drawing, in which the enclosing form's validity has been read already.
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
