import type { CustomBrandingLogo } from '@frame/contracts/branding-logo';

/** GET returns the company's branding, also before sign-in. */
export const BRANDING_PATH = '/api/v1/branding';

export interface CustomBranding {
  colors: {
    /** Background of the header and the text on it. */
    header: string;
    onHeader: string;
    accent: string;
  };
  /** Null when the company has none. */
  logo: CustomBrandingLogo | null;
}
