import { NgModule } from '@angular/core';
import { PerformanceGraphQlModule } from '../core';
import { CheckinPersonActionsProvider } from './checkin-person-actions.provider';
import { CheckinsService } from './checkins.service';

/** For NgModules that need check-ins. This app gets the services from the root injector. */
@NgModule({ imports: [PerformanceGraphQlModule], providers: [CheckinsService, CheckinPersonActionsProvider] })
export class CheckinsModule {}
