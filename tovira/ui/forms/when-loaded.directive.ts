import { Directive, TemplateRef, ViewContainerRef, computed, effect, inject, input, untracked } from '@angular/core';
import { InfiniteListComponent } from '../list/infinite-list.component';
import { FormComponent } from './form.component';

/** The data that a form needs: what `injectAnswer` returns, or signals of a store and the function that loads them. */
export interface FormSource<Value> {
  value(): Value | null | undefined;
  error(): unknown;
  reload(): unknown;
}

/**
 * For a form that needs data from a server, in a `pla-form`: `<form *plaWhenLoaded="contact; let contact">`. The form
 * exists only once the data is there. Until then there is a spinner, or an error with "Try again", and no submit button.
 */
@Directive({ selector: '[plaWhenLoaded]' })
export class WhenLoadedDirective<Value> {
  readonly plaWhenLoaded = input.required<FormSource<Value>>();

  constructor() {
    const page = inject(FormComponent);
    const template = inject<TemplateRef<{ $implicit: Value }>>(TemplateRef);
    const container = inject(ViewContainerRef);
    const isLoaded = computed(() => !!this.plaWhenLoaded().value());
    const value = () => this.plaWhenLoaded().value()!;
    const context = {
      get $implicit() {
        return value();
      },
    };
    // A failure after the form has appeared doesn't matter.
    const error = computed(() => (isLoaded() ? null : this.plaWhenLoaded().error()));
    effect(() => {
      const [showsForm, failure] = [isLoaded(), error()];
      page.isLoaded.set(showsForm);
      untracked(() => {
        container.clear();
        if (showsForm) return void container.createEmbeddedView(template, context);
        const list = container.createComponent(InfiniteListComponent);
        list.setInput('loading', !failure);
        list.setInput('error', failure);
        list.instance.reload.subscribe(() => this.plaWhenLoaded().reload());
      });
    });
  }

  static ngTemplateContextGuard<Value>(
    _directive: WhenLoadedDirective<Value>,
    _context: unknown,
  ): _context is { $implicit: Value } {
    return true;
  }
}
