/**
 * Maps code records to select options, skipping null entries and using an empty value where the
 * code is missing.
 */
export interface CodeDescription {
  code?: string | null;
  description?: string | null;
}

interface SelectOption {
  value: string;
  label: { value: string };
}

/** Turns codes and their descriptions into select options. */
export class CodeDescriptionOptionMapper {
  constructor(private readonly options: { displayCodeInLabel?: boolean } = { displayCodeInLabel: true }) {}

  mapItems(items: readonly (CodeDescription | null | undefined)[]): SelectOption[] {
    return items
      .filter(item => item !== null && item !== undefined)
      .map(({ code, description }) => {
        // "FT" with "Full time" gives "FT - Full time", or "Full time" if codes are hidden.
        // Without a description, the code is shown regardless.
        const isCodeShown = this.options.displayCodeInLabel === true || !description;
        const label = [isCodeShown && code, description].filter(Boolean).join(' - ');
        return { value: code ?? '', label: { value: label } };
      });
  }
}
