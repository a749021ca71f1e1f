export interface CustomBrandingLogo {
  /** File extension of the picture, such as "png". */
  logoExtension: string;
  /** Base64 of its bytes. */
  logoContent: string;
}

/** The logo as an image source. */
export const logoAddress = ({ logoExtension, logoContent }: CustomBrandingLogo) =>
  `data:image/${logoExtension};base64,${logoContent}`;
