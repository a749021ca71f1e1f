/** Texts of the shell that the workforce library in the product app shows as well. */
export const WORKFORCE_TEXTS = {
  INJECT_POST_SUCCESS: 'Offline punches have been submitted.',
  INJECT_POST_PARTIAL_SUCCESS: 'Some of the punches were not submitted. Consult your manager.',
  INJECT_SUCCESS: 'Success',
  INJECT_ERROR: 'Error',
  INJECT_FAILED_PUNCH_RETRIEVE: 'Failed to retrieve Punches from device.',
  INJECT_DEFAULT_TITLE: 'Information',
  INJECT_DIALOG_DEFAULT_OK: 'Ok',
};
