/*
 * Serves the inbox of the signed-in user: the to-do count, pages of items, the details and photo
 * of one item, and the actions that decide it. Routes read entries from the shared
 * `context.inbox`, either through `listOf`, which goes by the user's own status, or through
 * `entryOf`, which also admits the employee concerned and their managers. `item` turns an entry
 * into its summary, and `details` extends that with change groups, approvers and actions, in the
 * reader's language. An action changes the entry through `entry.act`, after which the new status
 * is read and returned.
 */
import type { FastifyRequest } from 'fastify';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import { daysInWords, findPerson, fullName, manages, type Person } from '@stand-ins/records';
import {
  INBOX_ITEMS_PATH,
  INBOX_TODO_COUNT_PATH,
  InboxFieldStatus,
  type InboxActionResult,
  type InboxChangeGroup,
  type InboxItem,
  type InboxItemDetails,
  type InboxItemPage,
  InboxStatus,
  PHOTO_FIELD_TYPE,
  UNIFIED_INBOX_ACTION_PATH,
} from '@tovira/communication/inbox/inbox-api';
import { INBOX_PENDING_PATH, WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import type { InboxEntry } from '../inbox';
import { badRequest, forbidden, notFound } from '../problem';
import { cultureOf, dayFor, inLanguageOf } from '../reader-language';
import type { MakeGatewayArea } from './area';
import { sendNotices } from './inbox-notices';

/** Changes that employees can't see before they are approved, unless they requested them. */
const PLANS: (string | undefined)[] = [
  WorkflowJobCode.JobPosition,
  WorkflowJobCode.Salary,
  WorkflowJobCode.Termination,
];
/**
 * All three conditions must hold. A salary change that a manager requests for an employee is kept
 * from that employee, but the same change requested by the employee stays visible, and so does a
 * change of another kind.
 */
const isKeptFrom = (person: Person, { about, request }: InboxEntry) =>
  about === person && request.by !== person && PLANS.includes(request.jobCode);

/**
 * Somebody who reaches an entry through `entryOf` may have no status of their own. For them the
 * entry counts as done once it has an outcome, and as waiting until then.
 */
const statusOf = (entry: InboxEntry, user: Person) =>
  entry.statusFor(user) ?? (entry.outcome ? InboxStatus.Done : InboxStatus.Waiting);

const ITEM_PATH = `${INBOX_ITEMS_PATH}/:id`;

/** Returns each user's items from `context.inbox`, and handles their actions. */
export const inboxArea: MakeGatewayArea = context => {
  const { inbox, origin } = context;
  // Runs once while the area is set up, not for each request.
  sendNotices(context);

  // An entry without a status for this user matches none of the requested ones, so it is neither
  // listed nor counted.
  const listOf = ({ company, user }: FastifyRequest, status: string) =>
    inbox.of(company).filter(entry => entry.statusFor(user) === status);

  /** Everybody who may see a record may also see its pending changes, even if they aren't in their own inbox. */
  function entryOf({ company, user }: FastifyRequest, id: string): InboxEntry {
    const entry = inbox.of(company).find(candidate => candidate.id === id);
    // Without a job code there is no record to go by, so such an entry opens only for people who
    // have a status of their own.
    const seesRecord =
      entry?.request.jobCode &&
      !isKeptFrom(user, entry) &&
      (entry.about === user || manages(company, user, entry.about));
    // An unknown id and a forbidden entry give the same answer, so the caller can't tell whether
    // the item exists.
    if (!entry || !(entry.statusFor(user) || seesRecord)) throw notFound('No such inbox item.');
    return entry;
  }

  // The request's own `outcomeCode` function is asked only once the entry has an outcome; if it
  // gives nothing, the code of the entry is used. `originalReferenceId` is filled for one source
  // only, and the unified inbox action below finds its entry by it.
  function item(entry: InboxEntry, { company, user }: FastifyRequest): InboxItem {
    const { description, days, jobCode, businessObjectId, payload, broadcast } = entry.request;
    return {
      _links: { self: { href: `${origin()}/gateway/${company.alias}${INBOX_ITEMS_PATH}/${entry.id}` } },
      source: entry.source,
      modified: entry.modified.toISOString(),
      eeid: entry.about.eeid,
      employeeName: fullName(entry.about),
      forEmployeeName: entry.request.isNotice ? undefined : fullName(entry.about),
      description:
        inLanguageOf(user, description, { name: fullName(entry.about) }) +
        (days ? `, ${daysInWords(days, cultureOf(user))}` : ''),
      jobCode,
      businessObjectId,
      outcomeCode: (entry.outcome && entry.request.outcomeCode?.()) ?? entry.outcomeCode,
      payload,
      additionalProperties: broadcast && {
        ...broadcast,
        acknowledged: entry.outcomeCode === 'ACKNOWLEDGE',
        dismissed: entry.outcomeCode === 'DISMISS',
      },
      originalReferenceId: entry.source === InboxItemSource.UnifiedInbox ? businessObjectId : undefined,
    };
  }

  // The approvers appear in the order of the process: an automatic check first, which has no
  // employee id, then the people who have acted, then those still awaited, who have neither code
  // nor date. Action links extend the item's own link, so they must keep matching the action
  // route.
  function details(entry: InboxEntry, request: FastifyRequest): InboxItemDetails {
    const summary = item(entry, request);
    const { href } = summary._links.self;
    const { by, comments, actionSource, checkedBy } = entry.request;
    return {
      ...summary,
      byEmployeeId: by.eeid,
      byEmployeeName: fullName(by),
      initiatorComments: comments,
      changeGroups: changeGroups(entry, href, request.user),
      approvers: [
        ...(checkedBy ? [{ name: inLanguageOf(request.user, checkedBy), code: 'APPROVE' }] : []),
        ...entry.activity.map(({ by, code, at, comments }) => ({
          eeid: by.eeid,
          name: fullName(by),
          code,
          date: at.toISOString(),
          comments,
        })),
        ...entry.waitingFor.map(person => ({ eeid: person.eeid, name: fullName(person) })),
      ],
      actions: entry.actionsFor(request.user).map(({ code, name, commentRequired, confirmTitle }) => ({
        code,
        name: inLanguageOf(request.user, name),
        commentRequired,
        confirmTitle: confirmTitle && inLanguageOf(request.user, confirmTitle),
        source: actionSource ?? entry.source,
        _links: { self: { href: `${href}/actions/${code}` } },
      })),
    };
  }

  return {
    routes(gateway) {
      gateway.get(INBOX_TODO_COUNT_PATH, (request, reply) =>
        reply.type('application/json').send(String(listOf(request, InboxStatus.Todo).length)),
      );

      // Fastify checks the query against this schema before the handler runs, so the paging below
      // can rely on a page and a limit of at least 1.
      const querystring = {
        type: 'object',
        required: ['status', 'page', 'limit'],
        properties: {
          status: { enum: Object.values(InboxStatus) },
          page: { type: 'integer', minimum: 1 },
          limit: { type: 'integer', minimum: 1, maximum: 100 },
        },
      };
      gateway.get<{ Querystring: { status: string; page: number; limit: number } }>(
        INBOX_ITEMS_PATH,
        { schema: { querystring } },
        (request): InboxItemPage => {
          const { status, page, limit } = request.query;
          // The whole list is filtered first because `hasMore` needs its full length. Page 2 with
          // a limit of 20 takes the entries 20 to 39, and there is more if the list has over 40.
          const entries = listOf(request, status);
          return {
            items: entries.slice((page - 1) * limit, page * limit).map(entry => item(entry, request)),
            hasMore: entries.length > page * limit,
          };
        },
      );

      gateway.get<{ Querystring: { eeid?: string; jobCode?: string } }>(INBOX_PENDING_PATH, request => {
        const { company, user, query } = request;
        // The employee is looked up before the permission is checked: an unknown id gives "not
        // found", a known one outside the user's reach "forbidden".
        const person = query.eeid === 'myself' ? user : findPerson(company, query.eeid);
        if (!person) throw notFound('No such employee.');
        if (person !== user && !manages(company, user, person)) throw forbidden('This is somebody else’s record.');
        // Reading their own record, users don't get the plans that others have requested for them;
        // a manager reading the same record does.
        return inbox
          .pending(company, person, query.jobCode)
          .filter(entry => !isKeptFrom(user, entry))
          .map(entry => item(entry, request));
      });

      gateway.get<{ Params: { id: string } }>(ITEM_PATH, request =>
        details(entryOf(request, request.params.id), request),
      );

      gateway.get<{ Params: { id: string } }>(`${ITEM_PATH}/photo`, (request, reply) => {
        // `entryOf` applies the same access rule as for the details. A request that removes the
        // photo has no content to send and ends in "not found" too.
        const { photo } = entryOf(request, request.params.id).request;
        if (!photo) throw notFound('No such picture.');
        return reply.type(photo.contentType).send(photo.content);
      });

      // Registering a plugin gives these routes a scope of their own, so the lenient JSON parser
      // applies to this action only. Elsewhere an empty JSON body is still refused.
      void gateway.register(async actions => {
        // The app sends a broadcast's action with the JSON content type, but without a body.
        actions.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) =>
          body ? actions.getDefaultJsonParser('error', 'error')(request, String(body), done) : done(null),
        );
        actions.post<{ Params: { id: string; code: string }; Body?: { comments?: string } }>(
          `${ITEM_PATH}/actions/:code`,
          (request): InboxActionResult => {
            const entry = entryOf(request, request.params.id);
            // An empty comment counts as none.
            const comments = request.body?.comments || undefined;
            // Checked before `act`, so a refused comment leaves the entry as it was. "é" (U+00E9)
            // passes, "€" (U+20AC) doesn't.
            if (/[\u0100-\uffff]/.test(comments ?? '')) throw badRequest('A comment can hold Latin-1 characters only.');
            entry.act(request.user, request.params.code, comments);
            return { status: statusOf(entry, request.user) };
          },
        );
      });

      gateway.post<{ Params: { referenceId: string }; Body: { code: string } }>(
        UNIFIED_INBOX_ACTION_PATH,
        { schema: { body: { type: 'object', required: ['code'] } } },
        (request): InboxActionResult => {
          // Only the user's open items are searched, so an item that has left the to-do list can't
          // be acted on here again. Items from other sources have no reference id and never match.
          const entry = listOf(request, InboxStatus.Todo).find(
            candidate => item(candidate, request).originalReferenceId === request.params.referenceId,
          );
          if (!entry) throw notFound('No such inbox item.');
          entry.act(request.user, request.body.code);
          return { status: statusOf(entry, request.user) };
        },
      );
    },
  };
};

/** A day at the beginning, such as "2031-03-02, 07:00 – 15:30". */
const DAY = /^\d{4}-\d\d-\d\d(?=$|, \d\d:)/;
/**
 * Two to four decimals and a currency code, such as "18.1250 USD". "18 USD" doesn't match and is
 * treated as text.
 */
const AMOUNT = /^(-?\d+\.\d{2,4}) ([A-Z]{3})$/;

/**
 * Null, undefined and an empty text all give undefined, so the field shows no value on that side.
 */
function valueFor(reader: Person, value?: string | null): string | undefined {
  if (!value) return undefined;
  const [, amount, currency] = AMOUNT.exec(value) ?? [];
  if (!currency) return inLanguageOf(reader, value).replace(DAY, day => dayFor(reader, day));
  // Four decimals keep an hourly rate exact: "18.1250 USD" becomes $18.125 for an American reader,
  // where the default of two would round it to $18.13.
  return Number(amount).toLocaleString(cultureOf(reader), {
    style: 'currency',
    currency,
    currencyDisplay: 'narrowSymbol',
    maximumFractionDigits: 4,
  });
}

/**
 * Field ids are made of positions, so "1.0" is the first field of the second group. The status
 * compares the raw values, before they are formatted, and takes null, undefined and an empty text
 * as equal.
 */
function changeGroups(
  { request: { changeGroups = [], photo } }: InboxEntry,
  href: string,
  reader: Person,
): InboxChangeGroup[] {
  const groups = changeGroups.map(({ name, changes }, group): InboxChangeGroup => ({
    name: inLanguageOf(reader, name),
    changes: changes.map(({ name, oldValue, newValue }, field) => ({
      id: `${group}.${field}`,
      name: inLanguageOf(reader, name),
      oldValue: valueFor(reader, oldValue),
      newValue: valueFor(reader, newValue),
      type: 'text',
      status: (oldValue ?? '') === (newValue ?? '') ? InboxFieldStatus.Unchanged : InboxFieldStatus.Changed,
    })),
  }));
  // Undefined means that the request doesn't concern the photo, whereas null means that it removes
  // it.
  if (photo === undefined) return groups;
  const name = inLanguageOf(reader, 'Photo');
  // The new value is a link to the photo route above, not the picture itself; a removed photo has
  // no new value.
  const change = { id: 'photo', name, newValue: photo ? `${href}/photo` : undefined };
  return [...groups, { name, changes: [{ ...change, type: PHOTO_FIELD_TYPE, status: InboxFieldStatus.Changed }] }];
}
