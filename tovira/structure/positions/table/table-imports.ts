/*
 * Collects the components and the shared module that a positions table template uses, for the
 * `imports` of a component.
 */
import { ZuvDataTable, ZuvDataTableContainer, ZuvPaginator, ZuvSearchbar, ZuvTh } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { FilterButtonComponent } from '../filters/filter-button.component';
import { PositionsFilterDrawerComponent } from '../filters/positions-filter-drawer.component';
import { PositionBannersComponent } from './position-banners.component';
import { PositionDialogsComponent } from './position-dialogs.component';
import { PositionRowsComponent } from './position-rows.component';

/**
 * Angular matches elements in a template against this list, so a tag whose class is taken out is
 * no longer bound to its component.
 */
export const TABLE_IMPORTS = [
  FilterButtonComponent,
  PlaSharedModule,
  PositionBannersComponent,
  PositionDialogsComponent,
  PositionRowsComponent,
  PositionsFilterDrawerComponent,
  ZuvDataTable,
  ZuvDataTableContainer,
  ZuvPaginator,
  ZuvSearchbar,
  ZuvTh,
];
