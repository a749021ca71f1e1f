/*
 * Fills the inboxes with items that don't come from a user's action. For each company, every user
 * except new hires gets two broadcasts, and managers also get a course request from each report
 * who can't sign in. Most texts are put into the receiver's language before they are submitted,
 * because values such as dates are already filled in.
 */
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import {
  addDays,
  addWorkdays,
  approverOf,
  type Company,
  directReports,
  hoursAgo,
  isUser,
  today,
  type User,
} from '@stand-ins/records';
import type { Context } from '../context';
import type { Choice, Inbox } from '../inbox';
import { dayFor, inLanguageOf, type TextValues } from '../reader-language';

const ACKNOWLEDGE: Choice = { code: 'ACKNOWLEDGE', name: 'Acknowledge', outcome: 'approved' };
const DISMISS: Choice = { code: 'DISMISS', name: 'Dismiss', outcome: 'cancelled' };
const UNIFIED_CHOICES: Choice[] = [
  { code: 'APPROVE', name: 'Approve', outcome: 'approved' },
  { code: 'DENY', name: 'Deny', outcome: 'denied' },
];

const COURSES = ['Safe lifting', 'Leading a small team', 'Spreadsheets for planners', 'Fire warden training'];

/** Adds items from outside the apps to the inboxes: broadcasts, and requests from a learning system. */
export function sendNotices({ companies, inbox }: Context): void {
  for (const company of companies) {
    for (const user of company.people.filter(isUser).filter(({ isNewHire }) => !isNewHire)) {
      sendBroadcasts(inbox, company, user);
      sendCourseRequests(inbox, company, user);
    }
  }
}

function sendBroadcasts(inbox: Inbox, company: Company, user: User): void {
  const say = (text: string, values?: TextValues) => inLanguageOf(user, text, values);
  const broadcasts = [
    {
      subject: say('New evacuation routes'),
      body: say(
        'From {day} the east stairs are closed for repairs.\n\nIn an alarm, leave by the yard door and meet at the visitors’ car park. Please confirm that you have read this.',
        { day: addWorkdays(today(), 5) },
      ),
      acknowledgementRequested: true,
    },
    {
      subject: say('Lunch is on us'),
      body: say('Thank you for a record month. Join us in the canteen on {day} from noon.', {
        day: addWorkdays(today(), 8),
      }),
      acknowledgementRequested: false,
    },
  ];
  // The first broadcast is 20 hours old and the second 70. The company's first person is the
  // sender of both, so the order of the people matters here.
  broadcasts.forEach((broadcast, index) =>
    inbox.submit({
      company,
      by: company.people[0]!,
      approvers: [user],
      source: InboxItemSource.CommunityBroadcast,
      description: broadcast.subject,
      broadcast,
      isNotice: true,
      choices: [broadcast.acknowledgementRequested ? ACKNOWLEDGE : DISMISS],
      submittedAt: hoursAgo(20 + index * 50),
    }),
  );
}

/** One request from each team member who can't sign in. A third of them are already decided. */
function sendCourseRequests(inbox: Inbox, company: Company, manager: User): void {
  // A report whose approver is somebody else is left out, since the request would not be this
  // manager's to decide. With nobody left, nothing is sent.
  const askers = directReports(company, manager).filter(
    person => !isUser(person) && approverOf(company, person) === manager,
  );
  const say = (text: string) => inLanguageOf(manager, text);
  askers.forEach((by, index) => {
    // After four requests the courses start again, so index 4 is “Safe lifting” once more.
    const course = say(COURSES[index % COURSES.length]!);
    // False for every third request. Index 2 is the first of them: sent 52 hours ago, for a course
    // of 6 hours, and approved 47 hours ago.
    const isOpen = index % 3 !== 2;
    const entry = inbox.submit({
      company,
      by,
      source: InboxItemSource.UnifiedInbox,
      businessObjectId: `LRN-${by.eeid}`,
      description: `${say('Course request:')} ${course}`,
      isNotice: true,
      choices: UNIFIED_CHOICES,
      changeGroups: [
        {
          name: say('Course'),
          changes: [
            { name: say('Title'), newValue: course },
            { name: 'Date', newValue: dayFor(manager, addWorkdays(addDays(today(), 20), index + 1)) },
            { name: say('Length'), newValue: `${2 + (index % 3) * 2} ${say('hours')}` },
          ],
        },
      ],
      submittedAt: hoursAgo(30 + index * 11),
    });
    // The decision comes five hours after the request at each index, because both times move by
    // the same 11 hours. A change to one step needs the same change to the other, or decisions
    // could come before their requests.
    if (!isOpen) entry.settle('approved', manager, undefined, hoursAgo(25 + index * 11));
  });
}
