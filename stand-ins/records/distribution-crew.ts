/*
 * Builds a team from a list of names, all under the same managerEeid. Job, rate, photo and hire
 * date are derived from the position in the list, so the data is the same on every load, and
 * moving a name changes its record.
 */
import { addDays, startOfWeek } from './calendar';
import { hourly } from './jobs';
import type { Person } from './types';

const NAMES = `Aaron Bellamy, Bianca Ferreira, Caleb Yoder, Dalia Mansour, Emeka Nwosu, Fiona Gallagher, Gustavo Pineda,
  Hana Kobayashi, Ivan Petrenko, Jasmine Tolliver, Kenji Watanabe, Lucia Benedetti, Mateo Quiroga, Nadia Usmani,
  Oscar Lindgren, Paloma Vega, Quentin Ashby, Rosa Delgado, Samir Chaudhry, Tessa Vandermeer, Ulises Ibarra,
  Vera Kowalczyk, Wesley Underhill, Ximena Rojas, Yusuf Erdem, Adele Fontaine, Boris Jankovic, Carmen Ybarra,
  Dmitri Sokolov, Esther Njoroge, Felix Hartmann, Greta Eriksen, Hugo Santangelo, Imani Jefferson`;

const JOBS = [
  { jobTitle: 'Delivery Driver', rate: 24, startsAt: '05:30' },
  { jobTitle: 'Order Picker', rate: 19.5, startsAt: '07:00' },
  { jobTitle: 'Forklift Driver', rate: 22, startsAt: '13:00' },
  { jobTitle: 'Dispatcher', rate: 25.5, startsAt: '09:00' },
];

/** A team that fills more than one page in every list. */
export const DISTRIBUTION_CREW: Person[] = NAMES.split(/,\s+/).map((name, index) => {
  // The names are split at commas with any white space after them, because the list runs over
  // several lines.
  const [firstName, lastName] = name.split(' ') as [string, string];
  const { jobTitle, rate, startsAt } = JOBS[index % JOBS.length]!;
  // Index 6 gives eeid 410207, a Forklift Driver at 22 + 0.25 = 22.25 who starts at 13:00 and has
  // a photo.
  return {
    eeid: String(410201 + index),
    firstName,
    lastName,
    jobTitle,
    ...hourly('Distribution', rate + (index % 5) * 0.25, startsAt),
    managerEeid: '410035',
    email: `${firstName}.${lastName}@brackenvale.example`.toLowerCase(),
    hiredOn: startOfWeek(addDays('2016-01-04', index * 97)),
    ...(index % 3 === 0 && { hasPhoto: true }),
    language: 'en',
  };
});
