/*
 * Builds a team's records from a list of names and puts the hand-written manager in front. Jobs
 * and raises repeat in cycles of different lengths, which varies the pay without random numbers,
 * so every load gives the same people.
 */
import { addDays, startOfWeek } from './calendar';
import { hourly, salaried } from './jobs';
import type { Person } from './types';

/**
 * The order is part of the data: the first name gets eeid 520101 and the last 520133. The
 * manager's note states the length, 33, and has to be kept in step.
 */
const NAMES = `Alexis Archambault, Brigitte Boisvert, Cedric Charest, Delphine Desrosiers, Emile Ethier, Florence Frechette,
  Gilles Gaudreau, Helene Houle, Ismael Idrissi, Josee Jolicoeur, Karim Khelifi, Laurence Lachance, Maxime Morissette,
  Noemie Nadeau, Olivier Ouellet, Pascale Paquette, Quang Quach, Roxane Robitaille, Simon Sirois, Tania Thibault,
  Ugo Urbain, Viviane Vachon, William Whitford, Xavier Xenos, Yasmine Younes, Zacharie Zidane, Annick Asselin,
  Bruno Bilodeau, Chantal Cloutier, Denis Dufresne, Estelle Emond, Fabien Fillion, Ginette Gosselin`;

const JOBS = [
  { jobTitle: 'Window Installer', rate: 28, startsAt: '07:00' },
  { jobTitle: 'Door Fitter', rate: 29.5, startsAt: '07:30' },
  { jobTitle: 'Site Helper', rate: 22, startsAt: '08:00' },
];

const MANAGER: Person = {
  eeid: '520100',
  firstName: 'Renata',
  lastName: 'Silveira',
  jobTitle: 'Installation Manager',
  ...salaried('Installation', 86100),
  managerEeid: '520003',
  email: 'renata.silveira@hautrive.example',
  phone: '5145550190',
  hiredOn: '2014-04-07',
  language: 'en',
  account: {
    userName: 'renata.silveira',
    password: 'Linden-Trowel-48',
    role: 'manager',
    timeProduct: 'PTA',
    note: 'leads a team of 33',
  },
};

/** A team in pta that fills more than one page, and its manager. */
export const INSTALLATION_CREW: Person[] = [
  MANAGER,
  ...NAMES.split(/,\s+/).map((name, index): Person => {
    const [firstName, lastName] = name.split(' ');
    const { jobTitle, rate, startsAt } = JOBS[index % JOBS.length];
    // Index 7 is a Door Fitter at 29.5 + 3 * 0.25 = 30.25. The email is only put into lower case,
    // so the names above are written without accents.
    return {
      eeid: String(520101 + index),
      firstName,
      lastName,
      jobTitle,
      ...hourly('Installation', rate + (index % 4) * 0.25, startsAt),
      managerEeid: MANAGER.eeid,
      email: `${firstName}.${lastName}@hautrive.example`.toLowerCase(),
      hiredOn: startOfWeek(addDays('2016-03-07', index * 89)),
      language: 'fr',
    };
  }),
];
