import { importProvidersFrom } from '@angular/core';
import { of } from 'rxjs';
import { ModelMyPayApi, ModelMyPayCompanyData, ModelMyPayConfig, TaxCalculationApi } from '../contracts';
import { ModelMyPayModule } from '../model-my-pay.module';
import { ModelMyPayCompanyDataAdapter } from './model-my-pay-company-data.adapter';
import { ModelMyPayTaxInputsService } from './model-my-pay-tax-inputs.service';
import { TaxCalculationService } from './tax-calculation.service';

/** Model my pay as the phone app hosts it. */
export const provideModelMyPay = () =>
  importProvidersFrom(
    ModelMyPayModule.forRoot({
      modelMyPayApi: { provide: ModelMyPayApi, useClass: ModelMyPayTaxInputsService },
      taxCalculationApi: { provide: TaxCalculationApi, useClass: TaxCalculationService },
      config: { provide: ModelMyPayConfig, useValue: { isWeb: () => of(false) } },
      companyDataApi: { provide: ModelMyPayCompanyData, useClass: ModelMyPayCompanyDataAdapter },
    }),
  );
