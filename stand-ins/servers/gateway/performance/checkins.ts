/*
 * Serves one-on-one meetings over GraphQL from memory: it makes up past meetings for the given
 * companies, then lets the signed-in user list, read, create, change, delete and lock their own.
 * Resolvers find existing meetings through `meetingsOf`, which demands the check-in permission and
 * leaves out meetings the user takes no part in. A change passes that filter, then the lock check,
 * then, for an update, a version check, and a save ends by taking the lock again. The meetings and
 * the counter for new ids live in the closure of `checkinsArea`, so each call of it starts with a
 * list of its own.
 */
import { addWorkdays, directReports, findPerson, instantOf, today, type Company } from '@stand-ins/records';
import {
  CHECKIN_TITLE_MAX_LENGTH,
  CHECKIN_TOPIC_NOTES_MAX_LENGTH,
  CHECKIN_TOPIC_TITLE_MAX_LENGTH,
  CHECKIN_TOPIC_TYPES,
  CHECKIN_VALUE_TYPES,
  NEWEST_FIRST,
  type Checkin,
  type CheckinInput,
  type CheckinTopic,
  type CheckinValues,
  type CheckinsViewType,
} from '@tovira/performance/checkins/checkins-api';
import { fieldsOf } from '@tovira/performance/core/input-types';
import type { GatewayGraphQlContext as Asker, GraphQlPart } from '../graphql-part';
import { meetingPairs } from './meeting-pairs';
import {
  businessIdOf,
  hasPermission,
  listedPeople,
  pageOf,
  performanceId,
  personById,
  refuse,
  requirePermission,
} from './people';

/**
 * Resolvers return these records as they are and the schema picks the fields, so the holder of a
 * lock stays inside because no GraphQL type names it.
 */
interface StoredCheckin extends Checkin {
  participants: string[];
  schedule: CheckinValues['schedule'];
  /**
   * Meetings of all companies share one list, and this keeps them apart.
   */
  businessId: string;
  /**
   * A lock whose `until` has passed stays on the record but no longer counts. Compare it with the
   * clock instead of testing whether it is there.
   */
  lock?: { holder: string; until: number };
  /** When each of the two last read the meeting. */
  viewedAt: Record<string, string>;
}

/**
 * The title comes first and the topics follow, so `pastMeetings` can split an entry with one rest
 * pattern.
 */
const AGENDAS: [title: string, ...topics: CheckinTopic[]][] = [
  [
    'Regular check-in',
    { title: 'How the week went', notes: 'The new handover list works. Mondays are still tight before ten.' },
    { title: 'What is in the way', notes: 'Waiting for access to the planning tool.' },
  ],
  [
    'Career talk',
    {
      title: 'Next steps',
      notes: 'Would like to lead a small project in the spring.\nLook for a course on giving feedback.',
    },
    { title: 'Strengths', notes: 'Calm under pressure, and good at showing new colleagues around.' },
  ],
  ['', { title: 'Priorities', notes: 'Finish the stock count first, then the training plan.' }],
  [
    'Goals review',
    { title: 'Progress', notes: 'On track, except for the safety refresher.' },
    { title: 'Support', notes: 'One afternoon a week without interruptions.' },
  ],
];

/**
 * Ids are built from the two employees and the index, so the same pairs give the same ids on every
 * start. Index 0 is the latest meeting of a pair.
 */
function pastMeetings(company: Company): StoredCheckin[] {
  return meetingPairs(company).flatMap(({ lead, other, meetings }, pair) =>
    Array.from({ length: meetings }, (_, index) => {
      // Counts workdays back from today: pair 0 starts 2 days back, and pair 8 has its second
      // meeting 2 + 1 + 10 = 13 days back. The result is at least 2 days back, so none of these
      // meetings lies ahead.
      const day = addWorkdays(today(), -(2 + (pair % 7) + index * 10));
      const [startAt, endAt] = ['10:00', '10:30'].map(time => instantOf(day, time).toISOString());
      // Adding the pair number makes neighbouring pairs start with different agendas: pair 1 at
      // index 3 gives 4 % 4 = 0, the first entry.
      const [title, ...topics] = AGENDAS[(pair + index) % AGENDAS.length];
      const by = performanceId(lead);
      // A pair with 13 or more meetings gets one erased meeting, at index 12, with an erasure
      // mark, no title and no topics. Only the lead has a viewing time, equal to `updatedAt`, so
      // the other person counts as not having seen the meeting.
      return {
        id: `checkin-${lead.eeid}-${other.eeid}-${index}`,
        businessId: businessIdOf(company),
        participants: [by, performanceId(other)],
        schedule: { startAt, endAt },
        ...(index === 12 ? { erasure: { type: 1, category: 'RETENTION' }, topics: [] } : { title, topics }),
        createdAt: startAt,
        createdBy: by,
        updatedAt: endAt,
        updatedBy: by,
        viewedAt: { [by]: endAt },
      };
    }),
  );
}

/**
 * Taken from the shared type tables, so a field added there reaches the arguments of both save
 * mutations, and for topics the input and output types as well.
 */
const VALUE_FIELDS = fieldsOf(CHECKIN_VALUE_TYPES);
const TOPIC_FIELDS = fieldsOf(CHECKIN_TOPIC_TYPES);

const CHECK_IN_FIELDS = `
  id: ID! applicationId: String! businessId: String! title: String participants: [String!]!
  schedule: CheckInSchedule! topics: [CheckInTopic!]
  createdAt: String! createdBy: String! updatedAt: String! updatedBy: String!
`;

/**
 * It extends Query and Mutation without declaring them, so it works only when joined with a schema
 * that does. The page and detail queries answer with different types: `CheckIn` carries the
 * erasure, `CheckInDetails` who has viewed the meeting.
 */
const typeDefs = `
  extend type Query {
    checkIns(participant: String, page: Int, size: Int, sort: String): CheckInPage!
    "A page of people, with the latest meeting with each."
    myCheckIns(view: CheckInView!, page: Int, size: Int): CheckInPage!
    checkIn(id: String!): CheckInDetails!
    getCheckinLock(checkinId: String!): CheckInLockState!
  }
  extend type Mutation {
    createCheckInV2(${VALUE_FIELDS}, templateId: String): CheckInSaveResult!
    updateCheckInV2(id: String!, ${VALUE_FIELDS}, updatedAtOrBefore: String!): CheckInSaveResult!
    deleteCheckIn(id: String!): RecordId!
    updateCheckinLock(checkinId: String!): CheckInLock!
    deleteCheckinLock(checkinId: String!): RecordId!
  }
  enum CheckInView { MY_MANAGER MY_SUBORDINATES EVERYONE_ELSE }
  input CheckInScheduleInput { startAt: String! endAt: String }
  input CheckInTopicInput { ${TOPIC_FIELDS} }
  type CheckIn { ${CHECK_IN_FIELDS} templateId: String erasure: Erasure }
  type CheckInDetails { ${CHECK_IN_FIELDS} views: [RecordView!]! }
  type CheckInSchedule { startAt: String! endAt: String }
  type CheckInTopic { ${TOPIC_FIELDS} }
  type Erasure { type: Int! category: String }
  type RecordView { hasViewedLatest: Boolean! viewedAt: String viewer: String! }
  type CheckInPage { _embedded: EmbeddedCheckIns! page: PageInfo! }
  type EmbeddedCheckIns { checkInList: [CheckIn!]! people: [ListedPerson!]! activeCheckinLocks: [String!]! }
  type CheckInLockState { available: Boolean! lockUntil: String }
  type CheckInLock { id: ID! available: Boolean! lockUntil: String }
  type CheckInSaveResult { id: ID! available: Boolean! lockUntil: String createdAt: String! updatedAt: String! }
`;

interface Paging {
  page?: number;
  size?: number;
}

/** One-on-one meetings. A person who edits one locks it, and renews the lock with every save. */
export function checkinsArea(
  { companies }: { companies: readonly Company[] },
  lockTime = 5 * 60 * 1000,
): { performance: GraphQlPart } {
  // Deleting replaces the array and creating pushes to it, so read `all` afresh instead of keeping
  // a reference.
  let all = companies.flatMap(pastMeetings);
  // It only grows, so the id of a deleted meeting isn't given out again.
  let created = 0;

  /** The user's meetings, latest first. */
  function meetingsOf(asker: Asker): StoredCheckin[] {
    // Whatever goes through this list is covered by this check. `createCheckInV2` doesn't use the
    // list and therefore checks for itself.
    requirePermission(asker, 'NU_PERFORMANCE_CHECK_IN');
    // `filter` makes a new array, so the sort leaves `all` in its order, while the meetings in it
    // are the stored objects and can be changed in place. Starts are parsed before comparing
    // because clients may write the same moment in different ways.
    return all
      .filter(
        ({ businessId, participants }) =>
          businessId === businessIdOf(asker.company) && participants.includes(performanceId(asker.user)),
      )
      .sort((a, b) => Date.parse(b.schedule.startAt) - Date.parse(a.schedule.startAt));
  }

  // Somebody else's meeting gives the same error as an unknown id, so the answer doesn't reveal
  // that it exists.
  function meetingOf(asker: Asker, id: string): StoredCheckin {
    const meeting = meetingsOf(asker).find(candidate => candidate.id === id);
    if (!meeting) throw refuse('The user has no such meeting.', 'NOT_FOUND');
    return meeting;
  }

  // Asks whether somebody else's lock is still running; a holder is never blocked by their own.
  // With the default `lockTime`, a lock taken at 10:00 stops blocking others at 10:05.
  const isLocked = ({ lock }: StoredCheckin, { user }: Asker) =>
    !!lock && lock.until > Date.now() && lock.holder !== performanceId(user);

  // `available` depends on who asks: during a lock it is true for the holder and false for the
  // other participant. `lockUntil` can lie in the past, since expired locks aren't removed.
  const lockOf = (meeting: StoredCheckin, asker: Asker) => ({
    ...meeting,
    available: !isLocked(meeting, asker),
    // In UTC, although the text has no offset.
    lockUntil: meeting.lock && new Date(meeting.lock.until).toISOString().replace('Z', ''),
  });

  // Takes a free or expired lock and extends the user's own. If somebody else holds it, nothing
  // changes and nothing is thrown: the caller learns it from `available: false`.
  function takeLock(meeting: StoredCheckin, asker: Asker) {
    if (!isLocked(meeting, asker)) meeting.lock = { holder: performanceId(asker.user), until: Date.now() + lockTime };
    return lockOf(meeting, asker);
  }

  // The way in for changes to an existing meeting that must respect the lock. `updateCheckinLock`
  // goes around it, because it reports a foreign lock instead of failing.
  function writable(asker: Asker, id: string): StoredCheckin {
    const meeting = meetingOf(asker, id);
    if (isLocked(meeting, asker)) throw refuse('Somebody else is editing the meeting.', 'LOCKED');
    return meeting;
  }

  // People are looked up one id at a time, so the answer keeps the order of the given ids. The
  // locks cover all of the user's meetings, not just those on the page.
  const embed = (asker: Asker, checkInList: StoredCheckin[], people: string[]) => ({
    checkInList,
    people: people.flatMap(id => listedPeople(asker.company, [id])),
    // Whoever holds them.
    activeCheckinLocks: meetingsOf(asker)
      .filter(({ lock }) => lock && lock.until > Date.now())
      .map(({ id }) => id),
  });

  const resolvers = {
    CheckIn: { applicationId: () => 'PERF' },
    CheckInDetails: {
      applicationId: () => 'PERF',
      // Both times come from `toISOString`, so comparing them as text also orders them in time.
      // Somebody who never opened the meeting has no entry, and the comparison with undefined
      // gives false.
      views: ({ participants, viewedAt, updatedAt }: StoredCheckin) =>
        participants.map(viewer => ({
          viewer,
          viewedAt: viewedAt[viewer],
          hasViewedLatest: viewedAt[viewer] >= updatedAt,
        })),
    },
    Query: {
      checkIns(
        _root: unknown,
        { participant, page, size, sort }: Paging & { participant?: string; sort?: string },
        asker: Asker,
      ) {
        // The list already has this order, so the argument is only checked and never applied.
        if (sort && sort !== NEWEST_FIRST) throw refuse(`Meetings cannot be sorted by "${sort}".`);
        const found = pageOf(
          meetingsOf(asker).filter(({ participants }) => !participant || participants.includes(participant)),
          page,
          size,
        );
        const people = new Set(found.rows.flatMap(({ participants }) => participants));
        return { _embedded: embed(asker, found.rows, [...people]), page: found.page };
      },
      // Pages through people, not meetings: it works out the ids for the chosen group, then finds
      // the latest meeting with each person on the page.
      myCheckIns(_root: unknown, { view, page, size }: Paging & { view: CheckinsViewType }, asker: Asker) {
        const { company, user } = asker;
        const meetings = meetingsOf(asker);
        const manager = findPerson(company, user.managerEeid);
        const MY_MANAGER = manager ? [performanceId(manager)] : [];
        const MY_SUBORDINATES = directReports(company, user)
          .sort((a, b) => a.lastName.localeCompare(b.lastName))
          .map(performanceId);
        const team = [performanceId(user), ...MY_MANAGER, ...MY_SUBORDINATES];
        // Follows the most recent meeting, because `meetings` is latest first and a Set keeps the
        // order of insertion.
        const EVERYONE_ELSE = [...new Set(meetings.flatMap(({ participants }) => participants))].filter(
          id => !team.includes(id),
        );
        // The three constants are named after the values of the `CheckInView` enum, so the view
        // can serve as the key. Renaming one breaks the lookup.
        const found = pageOf({ MY_MANAGER, MY_SUBORDINATES, EVERYONE_ELSE }[view], page, size);
        // `find` meets the latest meeting first. A person without one adds nothing here but stays
        // in `people`: three reports of whom two have met the user give two meetings and three
        // people, plus the user.
        const latest = found.rows.flatMap(id => meetings.find(({ participants }) => participants.includes(id)) ?? []);
        return { _embedded: embed(asker, latest, [...found.rows, performanceId(user)]), page: found.page };
      },
      checkIn(_root: unknown, { id }: { id: string }, asker: Asker) {
        const meeting = meetingOf(asker, id);
        // Reading counts as viewing, and the time is set before the answer is built, so `views`
        // already includes this visit.
        meeting.viewedAt[performanceId(asker.user)] = new Date().toISOString();
        return meeting;
      },
      getCheckinLock: (_root: unknown, { checkinId }: { checkinId: string }, asker: Asker) =>
        lockOf(meetingOf(asker, checkinId), asker),
    },
    Mutation: {
      createCheckInV2(_root: unknown, input: CheckinInput, asker: Asker) {
        requirePermission(asker, 'NU_PERFORMANCE_CHECK_IN');
        const me = performanceId(asker.user);
        const { participants = [], templateId } = input;
        const other = personById(asker.company, participants.find(id => id !== me) ?? '');
        // A third id is refused even if the user and a permitted colleague are among the ids.
        if (participants.length !== 2 || !participants.includes(me) || !other || !hasPermission(other)) {
          throw refuse('A meeting is between the user and one other person with the right to check-ins.');
        }
        const now = new Date().toISOString();
        // `contentOf` runs first and throws on bad input, so a refused meeting neither uses up a
        // number nor reaches the list. The creator starts with a viewing time equal to `updatedAt`
        // and so counts as up to date.
        const meeting: StoredCheckin = {
          ...contentOf(input),
          id: `checkin-new-${++created}`,
          businessId: businessIdOf(asker.company),
          participants,
          templateId,
          createdAt: now,
          createdBy: me,
          updatedAt: now,
          updatedBy: me,
          viewedAt: { [me]: now },
        };
        all.push(meeting);
        return takeLock(meeting, asker);
      },
      updateCheckInV2(_root: unknown, input: Required<CheckinInput>, asker: Asker) {
        const meeting = writable(asker, input.id);
        const version = Date.parse(meeting.updatedAt);
        // Written as a negated `<=` because a comparison with NaN is false: an unreadable
        // `updatedAtOrBefore` is refused too. If the meeting was saved at 10:05 and the client
        // read it at 10:00, the save fails instead of overwriting the newer text.
        if (!(version <= Date.parse(input.updatedAtOrBefore)))
          throw refuse('The meeting has changed since it was read.', 'CONFLICT');
        // Each save moves the time on by at least a millisecond. Two saves within the same one
        // would otherwise share a version, and the check above couldn't tell them apart.
        const updatedAt = new Date(Math.max(Date.now(), version + 1)).toISOString();
        // `contentOf` leaves out the participants, so an update can't change them. Topics that are
        // left out become an empty list, and new content removes the mark of an erased meeting.
        Object.assign(meeting, contentOf(input), { updatedAt, updatedBy: performanceId(asker.user), erasure: null });
        // Has to follow the assignment, which sets `updatedBy` to the person saving.
        meeting.viewedAt[meeting.updatedBy] = updatedAt;
        return takeLock(meeting, asker);
      },
      deleteCheckIn(_root: unknown, { id }: { id: string }, asker: Asker) {
        const meeting = writable(asker, id);
        // Compares by identity, which works because `writable` returns the stored object and not a
        // copy.
        all = all.filter(other => other !== meeting);
        return meeting;
      },
      updateCheckinLock: (_root: unknown, { checkinId }: { checkinId: string }, asker: Asker) =>
        takeLock(meetingOf(asker, checkinId), asker),
      // Releasing a lock that has expired or was never taken succeeds as well; only somebody
      // else's running lock is refused.
      deleteCheckinLock(_root: unknown, { checkinId }: { checkinId: string }, asker: Asker) {
        const meeting = writable(asker, checkinId);
        delete meeting.lock;
        return meeting;
      },
    },
  };

  return { performance: { typeDefs, resolvers } };
}

/**
 * Checks the input for both create and update and passes on just these three fields, so an id or
 * participants in the input can't slip into the record.
 */
function contentOf({ title, schedule, topics = [] }: CheckinInput): Omit<CheckinValues, 'participants'> {
  // The limit itself is still allowed, and a missing text counts as length 0.
  const exceeds = (text: string | null | undefined, limit: number) => (text?.length ?? 0) > limit;
  const isTooLong =
    exceeds(title, CHECKIN_TITLE_MAX_LENGTH) ||
    topics.some(
      topic =>
        exceeds(topic.title, CHECKIN_TOPIC_TITLE_MAX_LENGTH) || exceeds(topic.notes, CHECKIN_TOPIC_NOTES_MAX_LENGTH),
    );
  if (isTooLong) throw refuse('A text is too long.');
  // `meetingsOf` sorts by the parsed start, and a NaN there would upset the order of the whole
  // list.
  if (Number.isNaN(Date.parse(schedule.startAt))) throw refuse('The start is not a time.');
  return { title, schedule, topics };
}
