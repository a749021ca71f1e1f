import type { PageId } from '@frame/navigation';

/** The pages of "pay.area.ts". The app reads them at its start: no imports of screens. */
export const payPages = [
  'PayHubPage',
  'PayStatementsPage',
  'PayStatementDetailsPage',
  'BenefitsPage',
  'BenefitDetailsPage',
  'GivingPage',
  'CampaignsPage',
  'CampaignHistoryDetailPage',
  'ModelMyPayDetailPage',
  'DirectDepositListPage',
  'DirectDepositDetailPage',
  'ThirdPartyPayHubPage',
  'ThirdPartyPayDetailsPage',
  'TaxHubPage',
  'YearEndFormsPageUSA',
  'WithholdingFormsUSAPage',
  'WithholdingFormsCanadaPage',
  'WithholdingFormsDetailsPage',
  'RetirementHubPage',
  'RetirementDetailPage',
] as const satisfies readonly PageId[];
