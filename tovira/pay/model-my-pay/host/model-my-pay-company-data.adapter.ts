/*
 * Implements the company data contract by delegating to the session, people and store services, so
 * that the feature itself depends on none of them.
 */
import { inject, Injectable } from '@angular/core';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { CompanyCountrySelector, CompanyDataService, MyselfDataService } from '@tovira/core/people';
import { ModelMyPayCompanyData } from '../contracts';

@Injectable()
export class ModelMyPayCompanyDataAdapter extends ModelMyPayCompanyData {
  private readonly store = inject(Store);
  private readonly auth = inject(AuthDataService);
  private readonly myself = inject(MyselfDataService);
  private readonly companies = inject(CompanyDataService);

  getDefaultCompanyId() {
    return this.myself.getMyselfDefaultCompanyId();
  }

  getAllCompanies() {
    return this.companies.getAllCompanies();
  }

  /**
   * The selector is built for the given company id. Subscribers get the current value at once and
   * another one when the selected country changes.
   */
  getCompanyCountry(companyId: string) {
    return this.store.select(CompanyCountrySelector(companyId));
  }

  getLanguage() {
    return this.auth.getLegacyPelloraLanguageCode();
  }
}
