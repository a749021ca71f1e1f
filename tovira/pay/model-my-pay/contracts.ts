/*
 * Declares the four abstract classes through which the feature gets tax inputs, pay calculations,
 * platform and company data. Abstract classes exist at run time, unlike interfaces, so they double
 * as Angular injection tokens: a component injects ModelMyPayApi and receives whichever subclass
 * is provided.
 */
import type { Observable } from 'rxjs';
import type {
  AddressTaxes,
  CalculatedPayStatement,
  CurrentW4Info,
  FilingStatus,
  LastRegularPaySetting,
  ModelChoices,
  ModelledPayStatement,
  StateTaxInfoSetup,
} from './model-my-pay-api';

// A host provides these through `ModelMyPayModule.forRoot`. The feature uses nothing else of its host.

export abstract class ModelMyPayApi {
  abstract getCurrentW4Info(): Observable<CurrentW4Info>;
  /**
   * The caller supplies the tenant id. ModelMyPayFederalTaxesComponent waits for a non-empty one
   * before it calls this.
   */
  abstract getCurrentW4Pdf(tenantId: string): Observable<ArrayBuffer>;
  abstract getStateTaxInputs(stateAbbreviation: string): Observable<StateTaxInfoSetup>;
}

export abstract class TaxCalculationApi {
  /** Null for somebody who has not been paid yet. */
  abstract getLastRegularPay(companyId: string): Observable<LastRegularPaySetting | null>;
  abstract getChoices(language: string | null): Observable<ModelChoices>;
  abstract getStateFilingStatuses(stateAbbreviation: string): Observable<FilingStatus[]>;
  abstract getCountiesWithLocalTaxes(stateAbbreviation: string): Observable<string[]>;
  abstract searchAddresses(stateAbbreviation: string, search: string): Observable<string[]>;
  abstract getAddressTaxes(address: string): Observable<AddressTaxes>;
  abstract calculate(payStatement: ModelledPayStatement): Observable<CalculatedPayStatement>;
}

export abstract class ModelMyPayConfig {
  abstract isWeb(): Observable<boolean>;
}

export abstract class ModelMyPayCompanyData {
  /**
   * May emit null, so a caller has to handle that case before it passes the id to
   * getCompanyCountry, which takes a plain string.
   */
  abstract getDefaultCompanyId(): Observable<string | null>;
  abstract getAllCompanies(): Observable<{ id: string; name: string }[]>;
  /** Null until the company is loaded. */
  abstract getCompanyCountry(companyId: string): Observable<string | null>;
  abstract getLanguage(): Observable<string | null>;
}
