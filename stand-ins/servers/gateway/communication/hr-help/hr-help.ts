/*
 * Answers the HR help calls for categories, articles and forms, and keeps each user's requests and
 * drafts in a HelpDesk of their own. A call first passes the token check in the plugin, then its
 * handler finds the user's desk, looks up a Case there and turns it into the shape the API
 * expects. Requests and drafts are both Cases and differ by status, so one desk holds them
 * together. The desks live in a map inside the area, so their content lasts only as long as the
 * process.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import type { User } from '@stand-ins/records';
import {
  ARTICLES,
  CATEGORIES,
  FORMS,
  PAY_CYCLE_PICTURE,
  SITES_DATASET,
  SITE_LEVELS,
  sitesBelow,
} from '@stand-ins/records/hr-help';
import {
  CLOSED_GROUP,
  HRSD_AUTHORIZATION,
  HrsdPath,
  NEXT_CURSOR,
  RequestStatus,
  type Draft,
  type HelpRequest,
  type NewComment,
  type RequestBody,
  type RequestForm,
  type SearchResult,
} from '@tovira/communication/knowledge-base/knowledge-base-api';
import { withBody } from '../../../problem';
import type { MakeGatewayArea } from '../../area';
import { HelpDesk, refusal, type Case } from './help-desk';
import { pageCountOf, pageOf, sheetOf } from './previews';

/**
 * Routes share this one type, so it promises params that a given path may not have. A handler may
 * read only those its own path declares. A query key that is repeated arrives as an array.
 */
interface Asked<Body = unknown> {
  Params: Record<'id' | 'attachmentId' | 'page', string>;
  Querystring: Record<string, string | string[] | undefined>;
  Body: Body;
}

/**
 * Counts the whole multipart body, boundaries included, and replaces Fastify's much lower default
 * for the upload route.
 */
const LARGEST_UPLOAD = 31 * 1024 * 1024;
const REQUEST_BODY = withBody('form_id', 'form_data');

/**
 * The cursor is the index of the next item, written as text. With 45 items and no query, the pages
 * start at 0, 20 and 40; the first two answers carry "20" and "40" in the header, and the last has
 * none because 60 is past the end. A cursor that isn't a number gives an empty page without a
 * header. The list must keep its order between calls, or items are skipped or repeated.
 */
function pageOfList<T>(list: readonly T[], { query }: FastifyRequest<Asked>, reply: FastifyReply): T[] {
  const start = Number(query['cursor'] ?? 0);
  const end = start + Number(query['perPage'] ?? 20);
  if (end < list.length) reply.header(NEXT_CURSOR, String(end));
  return list.slice(start, end);
}

function byId<T extends { id: string }>(list: readonly T[], id: string): T {
  const found = list.find(candidate => candidate.id === id);
  if (!found) throw refusal(404, 'There is no such record.');
  return found;
}

const isClosed = ({ status }: Case) => (CLOSED_GROUP as readonly RequestStatus[]).includes(status);
/**
 * Undefined if there is no such answer, so callers can fall back to another name. An empty subject
 * is not replaced, because ?? passes over null and undefined only.
 */
const subjectOf = ({ answers }: Case) => answers['subject']?.[0] as string | undefined;

/**
 * The closing time is not stored: it is the last update of a closed case, so whatever moves
 * updatedAt later moves closed_at too.
 */
const requestOf = (known: Case): HelpRequest => ({
  id: known.id,
  name: subjectOf(known) ?? known.form?.name,
  status: known.status,
  request_number: known.number,
  closed_at: isClosed(known) ? known.updatedAt.toISOString() : undefined,
  // HR is working on the request.
  read_only: known.status === RequestStatus.OPENED || isClosed(known),
  attachments: known.attachments,
});

const draftOf = (known: Case): Draft => ({
  id: known.id,
  name: subjectOf(known),
  updated_at: known.updatedAt.toISOString(),
  attachments: known.attachments,
});

/**
 * Copies the form, its definition and its fields before adding the answers, so the form held by
 * the case stays blank. A field without an answer gets an empty list.
 */
function filledFormOf({ form, answers }: Case): RequestForm {
  if (!form) throw refusal(404, 'This request has no form.');
  const fields = form.form_definition.fields.map(field => ({ ...field, values: answers[field.slug] ?? [] }));
  return { ...form, form_definition: { ...form.form_definition, fields } };
}

function knowledgeRoutes(app: FastifyInstance): void {
  app.get(HrsdPath.clientSettings, ({ company }) => ({ name: company.name }));
  app.get<Asked>(HrsdPath.categories, (request, reply) => pageOfList(CATEGORIES, request, reply));
  app.get<Asked>(HrsdPath.category, ({ params }) => byId(CATEGORIES, params.id));
  app.get<Asked>(HrsdPath.articles, (request, reply) => {
    // Turns a missing, single or repeated parameter into a flat list: none gives [], "a" gives
    // ["a"]. An empty list means no filter.
    const wanted = [request.query['categoriesIds'] ?? []].flat();
    const articles = ARTICLES.filter(
      ({ categories_ids }) => !wanted.length || categories_ids.some(id => wanted.includes(id)),
    );
    return pageOfList(articles, request, reply);
  });
  app.get<Asked>(HrsdPath.article, ({ params }) => byId(ARTICLES, params.id));
  // The comparison is between texts, and a form without is_default counts as "false". If the query
  // has no isDefault, nothing matches.
  app.get<Asked>(HrsdPath.forms, ({ query }) =>
    FORMS.filter(
      form =>
        form.categories.includes(String(query['categorySlug'])) && String(!!form.is_default) === query['isDefault'],
    ),
  );
  app.get<Asked>(HrsdPath.form, ({ params }) => byId(FORMS, params.id));
  // The one-item list makes byId a guard: another id ends in a 404, and the record it returns is
  // truthy, so the levels follow.
  app.get<Asked>(HrsdPath.dataset, ({ params }) => byId([{ id: SITES_DATASET }], params.id) && SITE_LEVELS);
  app.get<Asked>(HrsdPath.datasetValues, (request, reply) => {
    // Called only for its 404; the result isn't needed.
    byId([{ id: SITES_DATASET }], request.params.id);
    return pageOfList(sitesBelow(request.query['dimensionId'] as string | undefined), request, reply);
  });
  // A category or article matches if any of its versions does. Default forms are left out, and the
  // hits come unpaged: categories, then forms, then articles.
  app.get<Asked>(HrsdPath.search, ({ query }): SearchResult[] => {
    const holds = (text: string) => text.toLowerCase().includes(String(query['searchText']).toLowerCase());
    return [
      ...CATEGORIES.filter(({ versions }) => versions.some(({ name }) => holds(name))).map(item => ({
        type: 'CATEGORY' as const,
        item,
      })),
      ...FORMS.filter(form => !form.is_default && holds(form.name)).map(item => ({ type: 'FORM' as const, item })),
      ...ARTICLES.filter(({ versions }) => versions.some(({ title }) => holds(title))).map(item => ({
        type: 'ARTICLE' as const,
        item,
      })),
    ];
  });
}

function requestRoutes(app: FastifyInstance, deskOf: (user: User) => HelpDesk): void {
  const caseOf = ({ user, params }: FastifyRequest<Asked>) => deskOf(user).find(params.id);
  const draftCaseOf = ({ user, params }: FastifyRequest<Asked>) => deskOf(user).find(params.id, true);
  const fileOf = (request: FastifyRequest<Asked>) =>
    caseOf(request) && deskOf(request.user).uploadOf(request.params.attachmentId);

  // Changes the case in place, so it relies on the desk handing out the stored object and not a
  // copy. Other statuses, archived included, get a 409.
  function reopen(known: Case): void {
    if (known.status !== RequestStatus.CLOSED) throw refusal(409, 'Only a closed request can be reopened.');
    known.status = RequestStatus.CREATED;
  }

  app.post<{ Body: Buffer }>(HrsdPath.upload, { bodyLimit: LARGEST_UPLOAD }, async ({ user, headers, body }) => {
    // Response does the multipart parsing. It needs the original content type, because that header
    // carries the boundary between the parts.
    const parts = await new Response(new Uint8Array(body), {
      headers: { 'content-type': headers['content-type']! },
    }).formData();
    const file = parts.get('file');
    // Also refuses a missing part (null) and a plain text field (a string).
    if (!(file instanceof File) || !file.size) throw refusal(422, 'The file is empty.');
    const { id, name } = deskOf(user).upload(file.name, file.type, Buffer.from(await file.arrayBuffer()));
    return { id, filename: name };
  });

  app.get<Asked>(HrsdPath.requests, (request, reply) => {
    // Unlike the article filter, a missing status becomes [undefined], which no case matches, so
    // the list is empty.
    const wanted = [request.query['status']].flat();
    return pageOfList(
      deskOf(request.user).cases.filter(({ status }) => wanted.includes(status)),
      request,
      reply,
    ).map(requestOf);
  });
  app.post<Asked<RequestBody>>(HrsdPath.requests, REQUEST_BODY, ({ user, body }) => {
    const desk = deskOf(user);
    // The draft is looked up before the request is opened and removed after it. If opening fails,
    // the user still has the draft.
    const draft = body.draft_id && desk.find(body.draft_id, true);
    const opened = desk.open(body, RequestStatus.CREATED);
    if (draft) desk.remove(draft);
    return requestOf(opened);
  });
  app.get<Asked>(HrsdPath.request, request => requestOf(caseOf(request)));
  app.get<Asked>(HrsdPath.requestForm, request => filledFormOf(caseOf(request)));
  app.patch<Asked<RequestBody>>(HrsdPath.request, REQUEST_BODY, request => {
    const known = caseOf(request);
    // Uses the same flag that the client gets, so both sides agree on what can be edited.
    if (requestOf(known).read_only) throw refusal(409, 'This request can no longer be changed.');
    deskOf(request.user).change(known, request.body);
    return requestOf(known);
  });
  app.post<Asked>(HrsdPath.reopen, request => {
    reopen(caseOf(request));
    return requestOf(caseOf(request));
  });
  app.get<Asked>(HrsdPath.comments, (request, reply) => pageOfList(caseOf(request).comments, request, reply));
  app.post<Asked<NewComment>>(HrsdPath.comments, withBody('content'), request => {
    const [desk, known, { body }] = [deskOf(request.user), caseOf(request), request];
    if (known.status === RequestStatus.ARCHIVED) throw refusal(409, 'This request is archived.');
    // Comes before the reopening, so that a failure here leaves the status as it was. Likewise, a
    // refused reopening stops the comment from being stored.
    const attachments = desk.attachmentsOf(body.attachments);
    if (body.reopen) reopen(known);
    desk.comment(known, body.content, { attachments });
    // Relies on the desk putting the newest comment first.
    return known.comments[0];
  });
  app.get<Asked>(HrsdPath.pageCount, async request => ({ page_count: await pageCountOf(fileOf(request)) }));
  app.get<Asked>(HrsdPath.preview, async (request, reply) => {
    const [file, page] = [fileOf(request), Number(request.params.page)];
    // Written as a negation so that NaN, from a page that isn't a number, is refused too. A file
    // with a page count of 0 has no valid page.
    if (!(page >= 1 && page <= (await pageCountOf(file)))) throw refusal(404, 'There is no such page.');
    const { type, bytes } = pageOf(file, page);
    return reply.type(type).send(bytes);
  });

  app.get<Asked>(HrsdPath.drafts, (request, reply) =>
    pageOfList(
      deskOf(request.user).cases.filter(({ status }) => status === RequestStatus.DRAFT),
      request,
      reply,
    ).map(draftOf),
  );
  app.post<Asked<RequestBody>>(HrsdPath.drafts, REQUEST_BODY, ({ user, body }) =>
    draftOf(deskOf(user).open(body, RequestStatus.DRAFT)),
  );
  app.get<Asked>(HrsdPath.draft, request => draftOf(draftCaseOf(request)));
  app.get<Asked>(HrsdPath.draftForm, request => filledFormOf(draftCaseOf(request)));
  app.put<Asked<RequestBody>>(HrsdPath.draft, REQUEST_BODY, request => {
    deskOf(request.user).change(draftCaseOf(request), request.body);
    return draftOf(draftCaseOf(request));
  });
  app.delete<Asked>(HrsdPath.draft, (request, reply) => {
    deskOf(request.user).remove(draftCaseOf(request));
    return reply.code(204).send();
  });
  app.delete<Asked>(HrsdPath.draftAttachment, (request, reply) => {
    const draft = draftCaseOf(request);
    // Only detaches the file from the draft; the desk's upload is not touched here. An id that
    // isn't attached still gets a 204.
    draft.attachments = draft.attachments.filter(({ id }) => id !== request.params.attachmentId);
    return reply.code(204).send();
  });
}

/** HR help: the knowledge base, and each user's requests. */
export const hrHelpArea: MakeGatewayArea = ({ identity }) => {
  const desks = new Map<User, HelpDesk>();
  // The key is the User object itself, so requests must bring the same instance to reach the same
  // desk. Map.set returns the map, hence the second get.
  const deskOf = (user: User) => desks.get(user) ?? desks.set(user, new HelpDesk(user)).get(user)!;
  return {
    routes(gateway) {
      // Registered outside the plugin below, so it needs no HRSD token.
      gateway.get(PAY_CYCLE_PICTURE, (_request, reply) =>
        reply.type('image/svg+xml').send(sheetOf(['Week 1  →  Week 2  →  Pay day'], 96)),
      );
      // Fastify keeps the parsers and the hook of a plugin inside it, so the gateway's other
      // routes are unaffected.
      void gateway.register(async app => {
        // Drops the inherited parsers; a body of a type other than the two added next is rejected.
        app.removeAllContentTypeParsers();
        app.addContentTypeParser('multipart/form-data', { parseAs: 'buffer' }, (_request, body, done) =>
          done(null, body),
        );
        // The apps send the JSON content type even without a body.
        app.addContentTypeParser('application/json', { parseAs: 'string' }, async (_request: unknown, body: string) =>
          body ? (JSON.parse(body) as unknown) : undefined,
        );
        // The token must belong to the same person as the gateway's user. Node lowercases header
        // names, hence the conversion. A failed verification leaves sub undefined, which ends in
        // the 403 as well.
        app.addHook('preHandler', async ({ headers, user }) => {
          const token = String(headers[HRSD_AUTHORIZATION.toLowerCase()]);
          if (identity.verifyAccessToken(token)?.sub !== user.eeid) throw refusal(403, 'The token is not this user’s.');
        });
        knowledgeRoutes(app);
        requestRoutes(app, deskOf);
      });
    },
  };
};
