import { inject } from '@angular/core';
import { staticPages, type DynamicPage } from '@frame/navigation';
import { map, type Observable } from 'rxjs';
import { injectCountryCode } from './tax-country';
import { familyOf, type FormFamily } from './tax-forms-api';

const FAMILY_OF_PAGE: Record<string, FormFamily | undefined> = {
  YearEndFormsPageUSA: 'w4',
  YearEndFormsPageCanada: 'td1',
  WithholdingFormsUSAPage: 'w4',
  WithholdingFormsCanadaPage: 'td1',
};

/** The registry has tax pages for two countries: the search only offers those for the user's country. */
export function searchableTaxPages(): Observable<DynamicPage[]> {
  const pages = inject(staticPages).filter(({ id }) => FAMILY_OF_PAGE[id]);
  return injectCountryCode().pipe(
    map(country => pages.map(page => ({ ...page, searchable: FAMILY_OF_PAGE[page.id] === familyOf(country) }))),
  );
}
