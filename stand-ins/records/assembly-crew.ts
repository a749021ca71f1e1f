/*
 * Expands a list of names into person records under one hand-written supervisor, whose eeid the
 * others carry as managerEeid. Number, job, email and hire date follow from a name and its
 * position, so every load gives the same people. Inserting a name in the middle therefore changes
 * the records after it.
 */
import { addDays, startOfWeek } from './calendar';
import { hourly, salaried } from './jobs';
import type { Person } from './types';

const NAMES = `Alexis Gagnon, Brigitte Ouellet, Cédric Pelletier, Daria Moldovan, Étienne Bergeron, Fatou Diallo,
  Gabriel Simard, Huong Pham, Ismaël Benali, Josée Lapointe, Karim Mansouri, Léa Desrosiers, Marco Bianchi,
  Nadège Toussaint, Olivier Caron, Priya Raman, Raphaël Dufour, Sofia Medeiros, Tomas Novak, Ursule Thibault,
  Victor Arsenault, Wei Zhang, Xavier Poulin, Yasmine Cherif, Zacharie Hébert, Amélie Nadeau, Bruno Teixeira,
  Chloé Vachon, Denis Martel, Elena Popescu, François Gendron, Gisèle Paquette, Henri Boisvert`;

const JOBS = [
  { jobTitle: 'Assembler', ...hourly('Assembly', 25.5, '07:00') },
  { jobTitle: 'Frame Builder', ...hourly('Assembly', 27.25, '07:00') },
  { jobTitle: 'Packer', ...hourly('Shipping', 22.75, '09:00') },
];

/**
 * NFD splits an accented letter into a base letter and a combining mark, which the replacement
 * then drops: "Cédric" becomes "cedric". Without NFD, the single character "é" would stay.
 */
const addressOf = (firstName: string, lastName: string) =>
  `${firstName}.${lastName}@hautrive.example`.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();

/** A team in ptm that fills more than one page, and its supervisor. */
export const ASSEMBLY_CREW: Person[] = [
  {
    eeid: '520300',
    firstName: 'Solange',
    lastName: 'Perreault',
    jobTitle: 'Assembly Supervisor',
    ...salaried('Assembly', 81200),
    managerEeid: '520003',
    email: addressOf('Solange', 'Perreault'),
    phone: '5145550130',
    hiredOn: '2014-04-07',
    language: 'en',
    account: {
      userName: 'solange.perreault',
      password: 'Copper-Meadow-47',
      role: 'manager',
      timeProduct: 'PTM',
      note: 'has the timesheets of 33 people to approve',
    },
  },
  ...NAMES.split(/,\s+/).map((name, index): Person => {
    const [firstName, lastName] = name.split(' ');
    // Positions 10, 21 and 32 become salaried planners; the rest cycle through JOBS. At index 1,
    // 89 days lead to Saturday 2016-04-30, which startOfWeek moves back to Monday 2016-04-25.
    return {
      eeid: String(520301 + index),
      firstName,
      lastName,
      ...(index % 11 === 10 ? { jobTitle: 'Line Planner', ...salaried('Assembly', 61800) } : JOBS[index % JOBS.length]),
      managerEeid: '520300',
      email: addressOf(firstName, lastName),
      hiredOn: startOfWeek(addDays('2016-02-01', index * 89)),
      language: 'fr',
    };
  }),
];
