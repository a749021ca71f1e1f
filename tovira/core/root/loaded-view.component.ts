import { NgComponentOutlet } from '@angular/common';
import { Component, effect, input, signal, type Type } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { ListPlaceholderComponent } from '@tovira/ui/list/list-placeholder.component';
import { ListSpinnerComponent } from '@tovira/ui/list/list-spinner.component';
import { NoPermissionComponent } from './no-permission.component';
import { loadView, type LoadView } from './product-view';

/** Shows a view that lies in a file of its own. When the file can't be had, the user can try again. */
@Component({
  selector: 'pla-loaded-view',
  imports: [ListPlaceholderComponent, ListSpinnerComponent, NgComponentOutlet, NoPermissionComponent, TranslatePipe],
  template: `
    @if (view(); as view) {
      <ng-container [ngComponentOutlet]="view" />
    } @else if (hasFailed()) {
      <pla-list-placeholder showRetry (retry)="attempt.set({})">{{
        'mobile.core.error' | translate
      }}</pla-list-placeholder>
    } @else if (load()) {
      <pla-list-spinner />
    } @else if (load() === null) {
      <pla-no-permission />
    }
  `,
  styles: ':host { display: contents; }',
})
export class LoadedViewComponent {
  /** Null when the user has none of the products, undefined until that is known. */
  readonly load = input.required<LoadView | null | undefined>();

  protected readonly attempt = signal({});
  protected readonly view = signal<Type<unknown> | undefined>(undefined);
  protected readonly hasFailed = signal(false);

  constructor() {
    effect(onCleanup => {
      this.attempt();
      this.view.set(undefined);
      this.hasFailed.set(false);
      const load = this.load();
      if (!load) return;
      const loading = loadView(load).subscribe({
        next: view => this.view.set(view),
        error: () => this.hasFailed.set(true),
      });
      onCleanup(() => loading.unsubscribe());
    });
  }
}
