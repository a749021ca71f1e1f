import type { PageId } from '@frame/navigation';

/** The pages of "pay.area.ts". Plain data: the drawer reads it without loading the app. */
export const payPages: readonly PageId[] = [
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
];
