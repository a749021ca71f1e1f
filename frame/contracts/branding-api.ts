/** A company's look, answered to GET on this path, also before sign-in. */
export const BRANDING_PATH = '/api/v1/branding';

export interface CustomBrandingLogo {
  /** File extension of the picture, such as "png". */
  logoExtension: string;
  /** Base64 of its bytes. */
  logoContent: string;
}

/** The logo as an image source. */
export const logoAddress = ({ logoExtension, logoContent }: CustomBrandingLogo) =>
  `data:image/${logoExtension};base64,${logoContent}`;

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
