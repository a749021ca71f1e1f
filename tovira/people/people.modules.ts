import { NgModule } from '@angular/core';
import { EmployeeListItemComponent } from '@tovira/core/people/employee-list-item.component';
import { EmploymentInfoComponent } from './employment/employment-info.component';
import {
  JobSalarySectionComponent,
  PayrollSectionComponent,
  SalarySectionComponent,
} from './employment/employment-sections';
import { ManagerCardComponent } from './employment/manager-card.component';
import { EmploymentHistoryDetailsComponent } from './history/employment-history-details.component';
import { EmploymentTimelinePreviewComponent } from './history/employment-timeline-preview.component';
import { EmploymentTimelineComponent } from './history/employment-timeline.component';
import { PersonHubOptionsComponent } from './hub/person-hub-options.component';
import { CalculationsPopoverComponent } from './job/calculations';
import { JobGroupComponent } from './job/job-group.component';
import { JobSalaryFormComponent } from './job/job-salary-form.component';
import { PayrollFormComponent } from './job/payroll-form.component';
import { SalaryFormComponent } from './job/salary-form.component';
import { OrgChartSwiper } from './org-chart/org-chart-swiper.component';
import { provideArea } from './people.area';

// The area's components in groups. Its own pages import single components, so that each loads only what it shows.

@NgModule({ imports: [EmployeeListItemComponent], exports: [EmployeeListItemComponent] })
export class PeopleSharedComponentsModule {}

const formComponents = [
  CalculationsPopoverComponent,
  EmploymentInfoComponent,
  JobGroupComponent,
  ManagerCardComponent,
  PayrollFormComponent,
  SalaryFormComponent,
];
@NgModule({ imports: formComponents, exports: formComponents })
export class PeopleFormComponentsModule {}

const jobSalary = [
  JobSalaryFormComponent,
  JobSalarySectionComponent,
  PayrollSectionComponent,
  PeopleFormComponentsModule,
  SalarySectionComponent,
];
@NgModule({ imports: jobSalary, exports: jobSalary })
export class JobSalaryModule {}

const history = [EmploymentHistoryDetailsComponent, EmploymentTimelineComponent, EmploymentTimelinePreviewComponent];
@NgModule({ imports: history, exports: history })
export class EmploymentHistoryModule {}

const all = [
  EmploymentHistoryModule,
  JobSalaryModule,
  OrgChartSwiper,
  PeopleSharedComponentsModule,
  PersonHubOptionsComponent,
];
@NgModule({ imports: all, exports: all, providers: [provideArea()] })
export class PeopleFeatureModule {}
