/** A text of the company's own, in each language that it was written in. */
export interface I18nContentDetail {
  id?: string;
  businessId?: string;
  resources?: readonly { languageTag?: string | null; text?: string | null }[] | null;
}

export const i18nContentDetail = /* GraphQL */ `
  fragment i18nContentDetail on I18nContentDetail {
    id
    businessId
    resources {
      languageTag
      text
    }
  }
`;
