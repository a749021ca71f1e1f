import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { EmployeePhotoProvider } from '../../ui/person-avatar/employee-photo-provider';
import { MyselfProvider } from '../../ui/providers/myself-provider';
import { employeeDataFeature } from './employee-data.slice';
import { EmployeeListsEffects } from './employee-lists.effects';
import { EmployeeEffects, LicenseListFlagsEffects } from './employee.effects';
import { EmployeePhotoCache } from './employee-photo-cache';
import { MyselfDataService } from './myself-data.service';
import { MyselfEffects } from './myself.effects';

/** The people store. It is provided at startup because the core and every area use it. */
export const providePeopleStore = () =>
  makeEnvironmentProviders([
    provideState(employeeDataFeature),
    holdsUserData(employeeDataFeature.name),
    provideEffects(MyselfEffects, EmployeeEffects, EmployeeListsEffects, LicenseListFlagsEffects),
    { provide: EmployeePhotoProvider, useExisting: EmployeePhotoCache },
    { provide: MyselfProvider, useExisting: MyselfDataService },
  ]);
