/** What the withholding form's frame and its host tell each other. */

export const FrameEvent = {
  FormLoaded: 'FormLoaded',
  FormLoadFailed: 'FormLoadFailed',
  FormResized: 'FormResized',
  FormSaveCompleted: 'FormSaveCompleted',
  FormValidationFailed: 'FormValidationFailed',
  UnhandledError: 'UnhandledError',
  InstructionUrlClicked: 'InstructionUrlClicked',
  IFrameElementFocused: 'IFrameElementFocused',
  IFrameBlurred: 'IFrameBlurred',
  IFrameElementBlurred: 'IFrameElementBlurred',
} as const;

export const HostEvent = { FormSaveInitiated: 'FormSaveInitiated', BlurActiveElement: 'BlurActiveElement' } as const;

export interface FormMessage {
  eventName: string;
  error?: string;
  formData?: unknown;
  previewData?: unknown;
  validationErrors?: unknown;
  instructionUrl?: string;
  shouldHideKeyboard?: boolean;
  /** The name under which the frame answers "BlurActiveElement". */
  continueAction?: string;
}

/** As a target origin: the sender's own. The frame's page is written by the host, so both have the same. */
export const OWN_ORIGIN = '/';
