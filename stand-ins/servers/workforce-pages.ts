/*
 * Builds the HTML contents of the workforce pages from a session, looked up by the page's path
 * without a leading slash. The same contents serve the browser and the app; for the app they also
 * get a status line and buttons that the frame script operates. Figures come from the working time
 * and time-off records when a page is requested, and nothing is stored here.
 */
import { type Person, addDays, dayOf, daysFrom, directReports, today } from '@stand-ins/records';
import { workforceMenu } from '@stand-ins/records/workforce';
import { TIME_OFF_PLANS, timeOffOf } from './gateway/time/time-off';
import { type Punch, wallClock, workingTimeOf } from './gateway/time/working-time';
import { escapeHtml } from './pages';
import { dayFor } from './reader-language';
import type { WorkforceSession } from './workforce-sessions';

/**
 * Cuts hours and minutes out of the wall-clock text: 2024-05-01T09:30:00 becomes 09:30.
 */
const clockOf = (time: Date) => wallClock(time).slice(11, 16);
export const describePunch = (reader: Person, { kind, at }: Punch) =>
  `${dayFor(reader, dayOf(at))}, ${clockOf(at)}: ${kind.replace('-', ' ')}`;

/**
 * Escapes the rows itself, so callers must pass plain text; markup in a row would show up as text.
 */
const list = (rows: string[]) =>
  rows.length ? `<ul>${rows.map(row => `<li>${escapeHtml(row)}</li>`).join('')}</ul>` : '<p>Nothing here yet.</p>';

const shiftsOf = (person: Person, day: string) =>
  workingTimeOf(person)
    .shiftsOn(day)
    .map(({ start, end }) => `${clockOf(start)} to ${clockOf(end)}`);

/**
 * Covers today and the six days before it. The sum is in minutes, so 2,310 minutes give 38.5
 * hours.
 */
const hoursOfWeek = (person: Person) =>
  daysFrom(addDays(today(), -6), today()).reduce((sum, day) => sum + workingTimeOf(person).minutesOn(day), 0) / 60;

/**
 * Takes what to say about one person and returns a page that says it for each of the user's direct
 * reports.
 */
const team =
  (say: (person: Person) => string) =>
  ({ company, user }: WorkforceSession) =>
    list(directReports(company, user).map(person => `${person.firstName} ${person.lastName}: ${say(person)}`));

/** The contents of the pages, without their buttons. */
const PAGES: Record<string, (session: WorkforceSession) => string> = {
  'pzr/home'({ user }) {
    const { lastPunch } = workingTimeOf(user);
    // The menu depends on the role. The home page is left out because it would link to itself.
    const links = workforceMenu(user.account.role)
      .flatMap(({ menu }) => menu.filter(({ uri }) => uri !== 'pzr/home'))
      .map(({ text, uri }) => `<li><a href="/${uri}">${escapeHtml(text)}</a></li>`);
    return `<h2>Hello, ${escapeHtml(user.firstName)}</h2>
      <p>${lastPunch ? `Last punch: ${escapeHtml(describePunch(user, lastPunch))}` : 'You have not punched yet.'}</p>
      <ul>${links.join('')}</ul>`;
  },
  'timekeeping/timecard': ({ user }) =>
    list(
      workingTimeOf(user)
        .recentPunches(14)
        .map(punch => describePunch(user, punch)),
    ),
  'scheduling/calendar': ({ user }) =>
    list(
      daysFrom(today(), addDays(today(), 13)).flatMap(day =>
        shiftsOf(user, day).map(shift => `${dayFor(user, day)}: ${shift}`),
      ),
    ),
  'timeoff/requests': ({ user }) =>
    list(TIME_OFF_PLANS.map(({ code, name }) => `${name}: ${timeOffOf(user).available(code)} hours left`)),
  'timekeeping/team': team(person => `${hoursOfWeek(person).toFixed(1)} hours in seven days`),
  'scheduling/team': team(person => shiftsOf(person, today()).join(', ') || 'no shift today'),
  'attendance/team': team(person => (workingTimeOf(person).isClockedIn ? 'clocked in' : 'clocked out')),
};

/** These do their work through the app, so the pages have them only inside it. */
const BUTTONS: Record<string, [action: string, label: string][]> = {
  'pzr/home': [
    ['punch', 'Punch'],
    ['scan', 'Scan a code'],
    ['messages', 'Messages'],
  ],
  'timekeeping/timecard': [
    ['export', 'Export'],
    ['map', 'Punch map'],
  ],
};

const OTHER_PAGE = '<p>The workforce product has this page. It isn’t part of this demonstration.</p>';

/**
 * The own-property check keeps a path such as 'constructor' from finding something inherited.
 * Other paths get the placeholder text, so the caller decides whether a page exists at all.
 */
export const contentOf = (path: string, session: WorkforceSession): string =>
  Object.hasOwn(PAGES, path) ? PAGES[path]!(session) : OTHER_PAGE;

/** A page inside the app, which shows its title itself. */
export function framedBody(path: string, session: WorkforceSession): string {
  // Each action must be a key of the frame script's own BUTTONS, which runs it on a click.
  // Messages need the address that the startup answer contains only for companies with 'vocora',
  // so the button is dropped for the others.
  const buttons = (BUTTONS[path] ?? [])
    .filter(([action]) => action !== 'messages' || session.company.products.includes('vocora'))
    .map(([action, label]) => `<button type="button" data-action="${action}">${label}</button>`);
  const content = contentOf(path, session) + buttons.join('');
  // The status paragraph is required: the script writes its results there, and when it loads a
  // page without one, it asks the app to restart the session.
  return `<style>body { padding-top: 16px; } h2 { margin: 0; } button { margin-top: 12px; }</style>
    <p role="status"></p>${content}`;
}
