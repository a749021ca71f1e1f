/*
 * Loads a view on demand and shows a spinner, the view or a retry message meanwhile. One effect
 * drives all three: it runs again when the input or the attempt changes, and the template follows
 * the signals that it sets.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, effect, input, signal, type Type } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { ListPlaceholderComponent } from '@tovira/ui/list/list-placeholder.component';
import { ListSpinnerComponent } from '@tovira/ui/list/list-spinner.component';
import { loadView, type LoadView } from './product-view';

const loadNoPermission: LoadView = () => import('./no-permission.component').then(file => file.NoPermissionComponent);

/** Shows a lazy-loaded view. If loading fails, the user can try again. */
@Component({
  selector: 'pla-loaded-view',
  imports: [ListPlaceholderComponent, ListSpinnerComponent, NgComponentOutlet, TranslatePipe],
  template: `
    @if (view(); as view) {
      <ng-container [ngComponentOutlet]="view" />
    } @else if (hasFailed()) {
      <pla-list-placeholder showRetry (retry)="attempt.set({})">{{
        'mobile.core.error' | translate
      }}</pla-list-placeholder>
    } @else if (load() !== undefined) {
      <pla-list-spinner />
    }
  `,
  styles: ':host { display: contents; }',
})
export class LoadedViewComponent {
  /** Null if the user has none of the products, undefined until that is known. */
  readonly load = input.required<LoadView | null | undefined>();

  /**
   * A new object never equals the last one, so each retry runs the effect again.
   */
  protected readonly attempt = signal({});
  protected readonly view = signal<Type<unknown> | undefined>(undefined);
  protected readonly hasFailed = signal(false);

  constructor() {
    effect(onCleanup => {
      // Read only to make the effect depend on it.
      this.attempt();
      this.view.set(undefined);
      this.hasFailed.set(false);
      const load = this.load();
      // The old view is already gone here, so nothing is shown until the input is known.
      if (load === undefined) return;
      const loading = loadView(load ?? loadNoPermission).subscribe({
        next: view => this.view.set(view),
        error: () => this.hasFailed.set(true),
      });
      // Keeps a slow, outdated load from replacing the view of a newer one.
      onCleanup(() => loading.unsubscribe());
    });
  }
}
