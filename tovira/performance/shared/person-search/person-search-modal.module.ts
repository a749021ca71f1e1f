/*
 * Bundles the person search and the drawer, so that one import makes both available to a template.
 */
import { NgModule } from '@angular/core';
import { DrawerComponent } from './drawer.component';
import { PerformancePersonSearchComponent } from './person-search.component';

@NgModule({
  imports: [DrawerComponent, PerformancePersonSearchComponent],
  exports: [DrawerComponent, PerformancePersonSearchComponent],
})
export class PersonSearchModalModule {}
