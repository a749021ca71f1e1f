/*
 * Adds or removes a template depending on feature flags. Both directives pass a condition to one
 * helper, which turns it into a signal and keeps at most one view in the container. The helper
 * injects its dependencies and creates an effect, so it must be called in an injection context,
 * here the constructors.
 */
import { Directive, TemplateRef, ViewContainerRef, computed, effect, inject, input, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { switchAll, type Observable } from 'rxjs';

type Flags = FeatureFlagId | readonly FeatureFlagId[];

/** Shows its content while every flag is on. */
@Directive({ selector: '[plaRequiredFlags]' })
export class RequiredFlagsDirective {
  readonly plaRequiredFlags = input.required<Flags | undefined>();

  constructor() {
    const flags = inject(FeatureFlagsService);
    // The input is read inside the function because a required input has no value yet in the
    // constructor.
    showWhile(() => flags.isOn(this.plaRequiredFlags()));
  }
}

/** Shows its content while at least one flag is on. */
@Directive({ selector: '[plaHasAnyFlags]' })
export class HasAnyFlagsDirective {
  readonly plaHasAnyFlags = input.required<Flags | undefined>();

  constructor() {
    const flags = inject(FeatureFlagsService);
    showWhile(() => flags.hasAny(this.plaHasAnyFlags()));
  }
}

function showWhile(condition: () => Observable<boolean>): void {
  const template = inject(TemplateRef);
  const container = inject(ViewContainerRef);
  // A changed input yields a new observable, and `switchAll` drops the former one. Until the first
  // value arrives the signal is undefined, which counts as off.
  const isOn = toSignal(toObservable(computed(condition)).pipe(switchAll()));
  effect(() => {
    // `untracked` keeps signals that are read while the view is created from becoming dependencies
    // of this effect.
    if (!isOn()) container.clear();
    else if (!container.length) untracked(() => container.createEmbeddedView(template));
  });
}
