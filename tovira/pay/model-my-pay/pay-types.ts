/** How an earning's amount is given. */
export enum EarningPayType {
  HoursPayRate = 'HoursPayRate',
  FlatAmount = 'FlatAmount',
}

/** How a deduction's amount is given. */
export enum DeductionPayType {
  FLAT_AMOUNT = 'FlatAmount',
  PERCENT = 'Percent',
}

/** The pay frequencies that can be modelled, with the letters of `PayFrequency`. */
export enum ModelMyPayFrequency {
  WEEKLY = 'W',
  MONTHLY = 'M',
  BIWEEKLY = 'B',
  SEMIMONTHLY = 'S',
}
