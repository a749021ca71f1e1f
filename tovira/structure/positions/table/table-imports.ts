import { ZuvDataTable, ZuvDataTableContainer, ZuvPaginator, ZuvSearchbar, ZuvTh } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { FilterButtonComponent } from '../filters/filter-button.component';
import { PositionsFilterDrawerComponent } from '../filters/positions-filter-drawer.component';
import { PositionBannersComponent } from './position-banners.component';
import { PositionDialogsComponent } from './position-dialogs.component';
import { PositionRowComponent, PositionVersionRowComponent } from './position-row.components';

export const TABLE_IMPORTS = [
  FilterButtonComponent,
  PlaSharedModule,
  PositionBannersComponent,
  PositionDialogsComponent,
  PositionRowComponent,
  PositionVersionRowComponent,
  PositionsFilterDrawerComponent,
  ZuvDataTable,
  ZuvDataTableContainer,
  ZuvPaginator,
  ZuvSearchbar,
  ZuvTh,
];
