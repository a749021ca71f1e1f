import { NgModule } from '@angular/core';
import { PerformanceGraphQlModule } from '../core';
import { CheckinPersonActionsProvider } from './checkin-person-actions.provider';
import { CheckinsService } from './checkins.service';

@NgModule({ imports: [PerformanceGraphQlModule], providers: [CheckinsService, CheckinPersonActionsProvider] })
export class CheckinsModule {}
