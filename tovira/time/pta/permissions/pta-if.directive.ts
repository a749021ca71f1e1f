/*
 * Renders one of two templates, or none, by the latest answer of `PtaPermissionsService`. The
 * effect subscribes anew whenever `ptaIf` changes and drops the previous subscription; `show` then
 * swaps the view only if the template differs.
 */
import { Directive, TemplateRef, ViewContainerRef, effect, inject, input, untracked } from '@angular/core';
import { of } from 'rxjs';
import type { PtaFormName } from '../pta-api';
import { PtaPermissionsService, type PtaPermissionCheck } from './pta-permissions.service';

export interface PtaFormElementQuery {
  form: PtaFormName;
  element: string;
  permission: PtaPermissionCheck;
  /** True shows the content whatever the permission. */
  alwaysIf?: boolean;
}

/**
 * An array has no `form` key, so the `in` check tells the two notations apart.
 */
function toQuery(given: PtaFormElementQuery | readonly string[]): PtaFormElementQuery {
  if ('form' in given) return given;
  const [form, element, permission] = given as [PtaFormName, string, PtaPermissionCheck];
  return { form, element, permission };
}

/** Shows its content while the user has a permission: `*ptaIf="[form, element, permission]; else refused"`. */
@Directive({ selector: '[ptaIf]' })
export class PtaIfDirective {
  private readonly permissions = inject(PtaPermissionsService);
  private readonly content = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private shown?: TemplateRef<unknown>;

  readonly ptaIf = input.required({ transform: toQuery });
  readonly ptaIfElse = input<TemplateRef<unknown>>();

  constructor() {
    effect(onCleanup => {
      const { form, element, permission, alwaysIf } = this.ptaIf();
      const answers = alwaysIf ? of(true) : this.permissions.check(form, element, permission);
      // The store answers at once, while the effect still runs. Without `untracked`, signals read
      // in the callback, such as `ptaIfElse`, would become dependencies of the effect.
      const following = untracked(() =>
        answers.subscribe(allowed => this.show(allowed ? this.content : this.ptaIfElse())),
      );
      onCleanup(() => following.unsubscribe());
    });
  }

  private show(template: TemplateRef<unknown> | undefined): void {
    // Keeps the view and its state when the same template is chosen again.
    if (template === this.shown) return;
    this.shown = template;
    this.container.clear();
    if (template) this.container.createEmbeddedView(template).markForCheck();
  }
}
