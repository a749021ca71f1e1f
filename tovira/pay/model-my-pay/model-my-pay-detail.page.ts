import { Component, inject, viewChild, ViewContainerRef, type OnDestroy, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { ModelMyPayDetailComponent } from './model-my-pay-detail.component';
import { ModelMyPayClosed, ReloadModelMyPayDetail } from './store/model-my-pay.actions';

/** If the user comes straight back, there are two for a moment: the new page opens before the old one is destroyed. */
let openPages = 0;

/** Starts over by creating the detail component again. */
@Component({ selector: 'pla-model-my-pay-detail-page', template: '<ng-container #container />' })
export class ModelMyPayDetailPage implements OnInit, OnDestroy {
  private readonly store = inject(Store);
  private readonly container = viewChild.required('container', { read: ViewContainerRef });

  constructor() {
    openPages++;
    inject(Actions)
      .pipe(ofType(ReloadModelMyPayDetail), takeUntilDestroyed())
      .subscribe(() => this.loadModelMyPayDetail());
  }

  ngOnInit(): void {
    this.loadModelMyPayDetail();
  }

  ngOnDestroy(): void {
    if (!--openPages) this.store.dispatch(ModelMyPayClosed());
  }

  loadModelMyPayDetail(): void {
    this.container().clear();
    this.container().createComponent(ModelMyPayDetailComponent);
  }
}
