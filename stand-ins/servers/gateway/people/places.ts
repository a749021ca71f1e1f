/*
 * Code lists of countries, and of the states and provinces of two of them, each written as one
 * compact text and parsed once when the module loads. The keys of the state map are codes from the
 * main country list; a country without an entry, such as GBR, gives undefined on lookup.
 */
import type { Code } from '@tovira/core/people/employees-api';

/**
 * An entry is cut at its first space only, so "NC North Carolina" gives the code NC and the
 * description "North Carolina". The separator takes line breaks after a comma as well, which lets
 * the longer lists wrap.
 */
const list = (text: string): Code[] =>
  text
    .split(/,\s+/)
    .map(entry => ({ code: entry.slice(0, entry.indexOf(' ')), description: entry.slice(entry.indexOf(' ') + 1) }));

/** Where most employees live. These come first. */
export const MAIN_COUNTRIES = list('USA United States, CAN Canada, GBR United Kingdom');

export const OTHER_COUNTRIES = list(`AUS Australia, BRA Brazil, CHN China, FRA France, DEU Germany, IND India,
  IRL Ireland, ITA Italy, JPN Japan, MEX Mexico, NLD Netherlands, NGA Nigeria, PHL Philippines, POL Poland, ESP Spain`);

export const STATES = new Map([
  [
    'USA',
    list(`AL Alabama, AK Alaska, AZ Arizona, AR Arkansas, CA California, CO Colorado, CT Connecticut, DE Delaware,
      DC District of Columbia, FL Florida, GA Georgia, HI Hawaii, ID Idaho, IL Illinois, IN Indiana, IA Iowa, KS Kansas,
      KY Kentucky, LA Louisiana, ME Maine, MD Maryland, MA Massachusetts, MI Michigan, MN Minnesota, MS Mississippi,
      MO Missouri, MT Montana, NE Nebraska, NV Nevada, NH New Hampshire, NJ New Jersey, NM New Mexico, NY New York,
      NC North Carolina, ND North Dakota, OH Ohio, OK Oklahoma, OR Oregon, PA Pennsylvania, RI Rhode Island,
      SC South Carolina, SD South Dakota, TN Tennessee, TX Texas, UT Utah, VT Vermont, VA Virginia, WA Washington,
      WV West Virginia, WI Wisconsin, WY Wyoming`),
  ],
  [
    'CAN',
    list(`AB Alberta, BC British Columbia, MB Manitoba, NB New Brunswick, NL Newfoundland and Labrador,
      NT Northwest Territories, NS Nova Scotia, NU Nunavut, ON Ontario, PE Prince Edward Island, QC Quebec,
      SK Saskatchewan, YT Yukon`),
  ],
]);
