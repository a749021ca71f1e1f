import { directReports, isUser, type Company, type Person } from '@stand-ins/records';
import { hasPermission } from './people';

interface MeetingPair {
  /** The manager, or the first of two colleagues. */
  lead: Person;
  other: Person;
  /** Number of meetings that the two have had. */
  meetings: number;
}

/**
 * Pairs of people who have had meetings: managers with those of their reports who can sign in and some others, and each
 * user with one colleague.
 */
export function meetingPairs(company: Company): MeetingPair[] {
  const takesPart = (person: Person) => hasPermission(person) && !person.isNewHire;
  const people = company.people.filter(takesPart);
  const withReports = people.flatMap(lead =>
    directReports(company, lead)
      .filter((other, index) => takesPart(other) && (isUser(other) || (isUser(lead) && index % 3 < 2)))
      .map(other => ({ lead, other, meetings: isUser(lead) && isUser(other) ? 13 : 2 })),
  );
  const withColleagues = people.filter(isUser).flatMap(lead => {
    const other = people.find(person => !isUser(person) && person.managerEeid === lead.managerEeid);
    return other ? [{ lead, other, meetings: 1 }] : [];
  });
  return [...withReports, ...withColleagues];
}
