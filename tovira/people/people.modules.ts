/*
 * Groups standalone components into NgModules that import and export one and the same list, so
 * whoever imports a module can use the listed components in templates. Larger modules list smaller
 * ones and thereby pass on what those export, up to a last module that takes in the others and
 * adds the area's providers.
 */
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
import { PersonalInfoViewComponent } from './personal/personal-info-view.component';
import { PersonalInfoComponent } from './personal/personal-info.component';
import { ProfileEditFormComponent } from './personal/profile-edit-form.component';
import { AddressFormComponent, PhoneFormComponent } from './personal/sub-forms';
import {
  NamePronunciationCardComponent,
  VoiceRecordingComponent,
} from './pronunciation/name-pronunciation-card.component';
import { PhoneticNameEditorComponent } from './pronunciation/phonetic-name-editor.component';
import { PhoneFieldComponent } from './records/phone-field.component';

// The area's components as NgModules, for code outside this repository. Pages here import single components, which
// keeps their files small.

const shared = [AddressFormComponent, EmployeeListItemComponent, PhoneFieldComponent, PhoneFormComponent];
/**
 * The import alone would serve only components declared in this module, and it declares none. The
 * export is what hands the list on, so both have to name it.
 */
@NgModule({ imports: shared, exports: shared })
export class PeopleSharedComponentsModule {}

const pronunciation = [PhoneticNameEditorComponent, VoiceRecordingComponent];
@NgModule({ imports: pronunciation, exports: pronunciation })
export class NamePronunciationModule {}

/**
 * Arrays are built while the file loads, so `NamePronunciationModule` must be declared above this
 * one; reading a class before its declaration throws. Through it, importers of
 * `PersonalInfoModule` also get the phonetic name editor and the voice recording.
 */
const personalInfo = [
  NamePronunciationCardComponent,
  NamePronunciationModule,
  PersonalInfoComponent,
  PersonalInfoViewComponent,
  ProfileEditFormComponent,
];
@NgModule({ imports: personalInfo, exports: personalInfo })
export class PersonalInfoModule {}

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

/**
 * `PeopleFormComponentsModule` is passed on whole, so an importer of `JobSalaryModule` can use
 * `SalaryFormComponent`, for instance, without a second import.
 */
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
  PersonalInfoModule,
  PersonHubOptionsComponent,
];
/**
 * Only this module brings what `provideArea` returns. Importing one of the smaller modules gives
 * the components without those providers.
 */
@NgModule({ imports: all, exports: all, providers: [provideArea()] })
export class PeopleFeatureModule {}
