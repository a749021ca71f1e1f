/**
 * Codes that `PayTypeLabelPipe` compares exactly, case included, to choose a translated label.
 */
export enum PayTypeCode {
  NONE = '',
  HOURLY = 'H',
  SALARY = 'S',
}
