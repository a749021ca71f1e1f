/** The look that an accordion hands to each of its panels. */
export interface AccordionPanelState {
  leadingIcon: boolean;
  headingLevel: string;
  grayBg: boolean;
  headingStyle: string;
  fullWidth: boolean;
  removeDivider: boolean;
}
