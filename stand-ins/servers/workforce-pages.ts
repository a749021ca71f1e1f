import { type Person, addDays, dayInWords, dayOf, daysFrom, directReports, today } from '@stand-ins/records';
import { workforceMenu } from '@stand-ins/records/workforce';
import { TIME_OFF_PLANS, timeOffOf } from './gateway/time/time-off';
import { type Punch, wallClock, workingTimeOf } from './gateway/time/working-time';
import { escapeHtml } from './pages';
import type { WorkforceSession } from './workforce-sessions';

const clockOf = (time: Date) => wallClock(time).slice(11, 16);
export const describePunch = ({ kind, at }: Punch) =>
  `${dayInWords(dayOf(at))}, ${clockOf(at)}: ${kind.replace('-', ' ')}`;

const button = (action: string, label: string) => `<button type="button" data-action="${action}">${label}</button>`;
const list = (rows: string[]) =>
  rows.length ? `<ul>${rows.map(row => `<li>${escapeHtml(row)}</li>`).join('')}</ul>` : '<p>Nothing here yet.</p>';

const shiftsOf = (person: Person, day: string) =>
  workingTimeOf(person)
    .shiftsOn(day)
    .map(({ start, end }) => `${clockOf(start)} to ${clockOf(end)}`);

const hoursOfWeek = (person: Person) =>
  daysFrom(addDays(today(), -6), today()).reduce((sum, day) => sum + workingTimeOf(person).minutesOn(day), 0) / 60;

const team =
  (say: (person: Person) => string) =>
  ({ company, user }: WorkforceSession) =>
    list(directReports(company, user).map(person => `${person.firstName} ${person.lastName}: ${say(person)}`));

const PAGES: Record<string, (session: WorkforceSession) => string> = {
  'pzr/home'({ company, user }) {
    const { lastPunch } = workingTimeOf(user);
    const links = workforceMenu(user.account.role)
      .flatMap(({ menu }) => menu.filter(({ uri }) => uri !== 'pzr/home'))
      .map(({ text, uri }) => `<li><a href="/${uri}">${escapeHtml(text)}</a></li>`);
    return `<h2>Hello, ${escapeHtml(user.firstName)}</h2>
      <p>${lastPunch ? `Last punch: ${describePunch(lastPunch)}` : 'You have not punched yet.'}</p>
      <ul>${links.join('')}</ul>
      ${button('punch', 'Punch')}${button('scan', 'Scan a code')}
      ${company.products.includes('vocora') ? button('messages', 'Messages') : ''}`;
  },
  'timekeeping/timecard': ({ user }) =>
    list(workingTimeOf(user).recentPunches(3).map(describePunch)) +
    button('export', 'Export') +
    button('map', 'Punch map'),
  'scheduling/calendar': ({ user }) =>
    list(
      daysFrom(today(), addDays(today(), 13)).flatMap(day =>
        shiftsOf(user, day).map(shift => `${dayInWords(day)}: ${shift}`),
      ),
    ),
  'timeoff/requests': ({ user }) =>
    list(TIME_OFF_PLANS.map(({ code, name }) => `${name}: ${timeOffOf(user).available(code)} hours left`)),
  'timekeeping/team': team(person => `${hoursOfWeek(person).toFixed(1)} hours in seven days`),
  'scheduling/team': team(person => shiftsOf(person, today()).join(', ') || 'no shift today'),
  'attendance/team': team(person => (workingTimeOf(person).isClockedIn ? 'clocked in' : 'clocked out')),
};

/** The content of a page inside the app, which shows its title itself. */
export function framedBody(path: string, session: WorkforceSession): string {
  const content = Object.hasOwn(PAGES, path) ? PAGES[path]!(session) : list([]);
  return `<style>body { padding-top: 16px; } h2 { margin: 0; } button { margin-top: 12px; }</style>
    <p role="status"></p>${content}`;
}
