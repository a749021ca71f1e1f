/*
 * Shows three numbered boxes in a full-width grid, two with a span of four at the small, medium
 * and large sizes and a third with the fluid class.
 */
import { Component } from '@angular/core';
import { ZuvGrid, ZuvGridContainer } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST } from '../samples';

/**
 * The boxes share a fixed height and have no margin, so the widths of the columns are the visible
 * difference between them.
 */
@Component({
  selector: 'pla-grid-page',
  imports: [PlaSharedModule, ZuvGrid, ZuvGridContainer],
  host: SAMPLE_HOST,
  template: `
    <ion-header><pla-app-bar defaultHref="/playground" pageTitle="Grid" /></ion-header>
    <ion-content>
      <zuv-grid-container>
        <zuv-grid size="full-width">
          <div class="zuv-col-sm-4 zuv-col-md-4 zuv-col-lg-4"><p>1</p></div>
          <div class="zuv-col-sm-4 zuv-col-md-4 zuv-col-lg-4"><p>2</p></div>
          <div class="zuv-col-fluid"><p>3</p></div>
        </zuv-grid>
      </zuv-grid-container>
    </ion-content>
  `,
  styles: `
    p {
      display: grid;
      place-content: center;
      height: 200px;
      margin: 0;
      border-radius: var(--zuv_sys_radius_card);
      background: var(--ion-color-primary);
      color: var(--ion-color-primary-contrast);
      font-size: 3rem;
    }
  `,
})
export class GridPlaygroundPage {}
