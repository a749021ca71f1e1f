/*
 * Answers the GraphQL calls about feedback from memory: asking colleagues, answering them, reading
 * the answers, and the settings and word checks around this. Each company has its own list of
 * records, seeded once when `feedbackArea` is called, and personal settings sit in a map beside
 * it. Resolvers reach records through `allOf`, which checks the permission, and from there see
 * only what the user asked for or was asked. Stored records name the real authors, so a feedback
 * is passed through `feedbackAnswer` before it leaves. People are compared by identity throughout.
 */
import { isUser, type Company, type Person } from '@stand-ins/records';
import {
  MAX_ANSWER_LENGTH,
  MAX_CONTEXT_LENGTH,
  MAX_RESPONDENTS,
  type NewFeedback,
  type NotificationRequest,
  type PersonSettings,
  type PromptAnswer,
} from '@tovira/performance/feedback/feedback-api';
import {
  FeedbackItemKind,
  FeedbackStatus,
  FeedbackType,
  RequestStatus,
} from '@tovira/performance/feedback/feedback-enums';
import type { GatewayGraphQlContext as Asker, GraphQlPart } from '../graphql-part';
import { BLOCK_WORDS, TOPICS, WARN_WORDS, seedFeedback, type StoredFeedback, type Topic } from './feedback-records';
import { FEEDBACK_SCHEMA } from './feedback-schema';
import {
  businessIdOf,
  hasPermission,
  pageOf,
  performanceId,
  performanceUserOf,
  personById,
  refuse,
  requirePermission,
} from './people';

/**
 * Either type may arrive, because the schema declares these as text for the context summaries and
 * as numbers elsewhere.
 */
interface Paging {
  page: number | string;
  size: number | string;
}

interface SettingsArguments {
  id: string;
  settings: PersonSettings;
}

/**
 * Does two jobs: it names the output field for the context, and having an entry means that the
 * topic requires a context.
 */
const CONTEXT_FIELD: Partial<Record<FeedbackType, string>> = {
  [FeedbackType.SKILL_FEEDBACK_FIRST_PERSON]: 'skillName',
  [FeedbackType.PROJECT_ASSESSMENT_FIRST_PERSON]: 'projectName',
};

/**
 * This fixed UTC format makes comparing times as text the same as comparing them in time, which
 * the code below relies on.
 */
const now = () => new Date().toISOString();
const isOpen = ({ status }: { status: RequestStatus }) => status === RequestStatus.OPEN;
/**
 * Ignores case. Two missing texts count as the same.
 */
const isSame = (one?: string, other?: string) => one?.toLowerCase() === other?.toLowerCase();
/**
 * Finds whole words in either case: "Lazy!" matches "lazy", but "laziness" doesn't. The words go
 * into the pattern unescaped, so the lists must hold plain letters.
 */
const wordsIn = (text: string, words: string[]) => words.filter(word => new RegExp(`\\b${word}\\b`, 'i').test(text));

function paged<Row>(all: Row[], { page: number, size }: Paging) {
  const { rows, page } = pageOf(all, Number(number), Number(size));
  return { items: rows, page };
}

/**
 * Brings any readable time into the format of `now`, so that both can be compared as text: 10:00
 * at +02:00 becomes 08:00 in UTC.
 */
function instant(text: string): string {
  if (Number.isNaN(Date.parse(text))) throw refuse(`"${text}" is no time.`);
  return new Date(text).toISOString();
}

function requireSelf(id: string, { user }: Asker): void {
  if (id !== performanceId(user)) throw refuse('This belongs to somebody else.', 'FORBIDDEN');
}

/** Anonymous feedback shows who was asked, but neither the names nor the order reveal who gave which answer. */
function feedbackAnswer(feedback: StoredFeedback, { company, user }: Asker) {
  const { id, topic, context, initiator, createdAt, startAt, dueAt } = feedback;
  const { anonymous } = topic.currentVersion;
  /** The gateway forgets people who have left. */
  const personOf = (person: Person) => (person.terminatedOn ? null : performanceUserOf(company, person));
  // These are copies, so hiding authors, ids and times below doesn't touch the stored requests.
  const requests = feedback.requests.map(request => ({
    ...request,
    author: anonymous ? null : personOf(request.author),
  }));
  if (anonymous) {
    // The authors are listed in the order they were asked, so requests in that same order would
    // match names to answers. Sorting by the answers themselves breaks the link.
    requests.sort((one, other) => JSON.stringify(one.answers).localeCompare(JSON.stringify(other.answers)));
    // Ids and times would give the order away too: seeded ids end in the position of the person
    // asked, and the time shows when somebody answered. Both are replaced after the sort.
    requests.forEach((request, index) =>
      Object.assign(request, { requestId: `hidden-${index}`, updatedAt: createdAt }),
    );
  }
  // One open request keeps the whole feedback at CREATED, and cancelled ones don't hold it up:
  // completed, open and cancelled together give CREATED until the open one is answered. For
  // anybody but the initiator the last spread is `false` and adds nothing, so a person who is
  // asked never sees the others' answers.
  return {
    id,
    topic,
    createdAt,
    startAt,
    dueAt,
    status: requests.some(isOpen) ? FeedbackStatus.CREATED : FeedbackStatus.COMPLETED,
    context: { [CONTEXT_FIELD[topic.type] ?? '']: context },
    initiator: personOf(initiator),
    ...(initiator === user && {
      authors: feedback.requests.map(({ author }) => personOf(author)),
      requests,
      responses: requests.flatMap(({ author, answers }) =>
        answers.map(answer => ({ promptId: answer.promptId, author, promptResponse: answer })),
      ),
    }),
  };
}

function checkAnswers({ currentVersion }: Topic, answers: PromptAnswer[]): void {
  // Together with the search for each question below, this rules out strangers and duplicates: if
  // two of three answers are for the same question, another question is left without one and is
  // refused.
  if (answers.length !== currentVersion.prompts.length) throw refuse('Each question takes one answer.');
  for (const { id, responses } of currentVersion.prompts) {
    const { selectionIndex, unstructured } = answers.find(({ promptId }) => promptId === id) ?? {};
    const points = responses[0].ratingScalePoints;
    // A rating must point at an existing step. Position 0 is valid, hence `??`, and a missing
    // choice becomes -1, which matches nothing. Free text needs more than blanks, and its full
    // length counts towards the limit, blanks included.
    const isValid = points
      ? !!points[selectionIndex ?? -1]
      : !!unstructured?.trim() && unstructured.length <= MAX_ANSWER_LENGTH;
    if (!isValid) throw refuse(`The question "${id}" has no valid answer.`);
    if (wordsIn(unstructured ?? '', BLOCK_WORDS).length) throw refuse('An answer holds a blocked word.');
  }
}

export const feedbackArea = ({ companies }: { companies: readonly Company[] }): { performance: GraphQlPart } => {
  // Keyed by the company object itself, so the asker must carry the same object that was passed in
  // here.
  const stored = new Map<Company, StoredFeedback[]>(companies.map(company => [company, seedFeedback(company)]));
  // Managers have already accepted the pledge; employees see it on their first visit.
  const settings = new Map<Person, PersonSettings>(
    companies
      .flatMap(({ people }) => people.filter(isUser))
      .filter(({ account }) => account.role !== 'employee')
      .map(user => [user, { id: performanceId(user), feedbackSettings: { confirmedPledge: true } }]),
  );

  // Returns the stored array and not a copy, because `create` saves by pushing to it.
  function allOf(asker: Asker): StoredFeedback[] {
    requirePermission(asker, 'NU_PERFORMANCE_FEEDBACK');
    return stored.get(asker.company) ?? [];
  }

  /** The newest first. */
  const askedBy = (asker: Asker, topicId?: string) =>
    allOf(asker)
      .filter(({ initiator, topic }) => initiator === asker.user && (!topicId || topic.id === topicId))
      .sort((one, other) => other.createdAt.localeCompare(one.createdAt));

  // Only the person who asked gets through, and feedback of others looks the same as feedback that
  // doesn't exist.
  function ownFeedback(id: string, asker: Asker): StoredFeedback {
    const feedback = askedBy(asker).find(candidate => candidate.id === id);
    if (!feedback) throw refuse('The user has no such feedback.', 'NOT_FOUND');
    return feedback;
  }

  // Feedback with a later start stays hidden from the people asked until then, so they can't open
  // or answer it early. The pairs hold the stored objects, which is how an answer reaches the
  // record.
  const requestsTo = (asker: Asker) =>
    allOf(asker)
      .filter(({ startAt }) => startAt <= now())
      .flatMap(feedback =>
        feedback.requests.filter(({ author }) => author === asker.user).map(request => ({ feedback, request })),
      );

  function ownRequest(requestId: string, asker: Asker) {
    const found = requestsTo(asker).find(({ request }) => request.requestId === requestId);
    if (!found) throw refuse('The user has no such request.', 'NOT_FOUND');
    return found;
  }

  function contextsOf(asker: Asker, topicId: string) {
    const asked = askedBy(asker, topicId);
    // Builds on the newest-first order of `askedBy`: contexts come out by latest use, and
    // `about[0]` is the newest record. Asked in the order Presenting, Problem solving, Presenting,
    // the result is Presenting with a count of 2, then Problem solving with 1. Records without a
    // context are skipped.
    return [...new Set(asked.flatMap(({ context }) => context ?? []))].map(context => {
      const about = asked.filter(feedback => feedback.context === context);
      return { context, count: about.length, latestUpdatedAt: about[0].createdAt };
    });
  }

  // Merges what the user still has to answer with what they haven't read yet, newest first. A
  // request to answer is dated by its start, since that is when it becomes visible.
  function attentionOf(asker: Asker) {
    const toAnswer = requestsTo(asker)
      .filter(({ request }) => isOpen(request))
      .map(({ feedback, request: { requestId } }) => ({
        kind: FeedbackItemKind.FEEDBACK_REQUEST,
        requestId,
        feedback,
        updatedAt: feedback.startAt,
      }));
    const toRead = askedBy(asker).flatMap(feedback => {
      // Sorted from old to new, so the last entry is the latest unread answer. Without one,
      // `updatedAt` is undefined and the feedback drops out of the list.
      const times = feedback.requests.flatMap(({ isUnread, updatedAt }) => (isUnread ? [updatedAt] : [])).sort();
      const updatedAt = times.at(-1);
      return updatedAt ? [{ kind: FeedbackItemKind.FEEDBACK, unreadResponses: times.length, updatedAt, feedback }] : [];
    });
    return [...toAnswer, ...toRead]
      .sort((one, other) => other.updatedAt.localeCompare(one.updatedAt))
      .map(item => ({ ...item, feedback: feedbackAnswer(item.feedback, asker) }));
  }

  // Each check comes before the push, so refused input leaves nothing behind.
  function create(input: NewFeedback, asker: Asker): StoredFeedback {
    const { company, user } = asker;
    const topic = TOPICS.find(({ id }) => id === input.topicId);
    if (!topic) throw refuse('There is no such topic.');
    const typed = input.context?.trim();
    // `in` binds tighter than `!==`, so this compares having a context with needing one, and a
    // mismatch either way is refused: a skill with a blank context as well as general feedback
    // with one.
    if (!!typed !== topic.type in CONTEXT_FIELD || (typed?.length ?? 0) > MAX_CONTEXT_LENGTH) {
      throw refuse('The context does not suit the topic.');
    }
    // Duplicates go before the count is checked, so naming somebody twice uses up one place.
    const authors = [...new Set(input.authorIds)].map(id => {
      const author = personById(company, id);
      if (!author || author === user || !hasPermission(author)) throw refuse(`"${id}" cannot be asked.`);
      return author;
    });
    if (!authors.length || authors.length > MAX_RESPONDENTS) throw refuse(`Ask 1 to ${MAX_RESPONDENTS} people.`);
    const [createdAt, dueAt] = [now(), instant(input.dueAt)];
    const startAt = input.startAt ? instant(input.startAt) : createdAt;
    // The start may lie in the past, so a due date after it isn't enough: it must also be later
    // than now.
    if (dueAt <= startAt || dueAt <= createdAt) throw refuse('The request would be due before it starts.');
    // Reuses the spelling of an earlier request on the topic: "stock COUNT" is stored as "Stock
    // count" if that came first. `contextsOf` compares exactly and would otherwise count them as
    // two.
    const context = contextsOf(asker, topic.id).find(known => isSame(known.context, typed))?.context ?? typed;
    const requests = authors.map(author => ({
      requestId: crypto.randomUUID(),
      author,
      answers: [],
      status: RequestStatus.OPEN,
      updatedAt: createdAt,
    }));
    const feedback = { id: crypto.randomUUID(), topic, context, initiator: user, createdAt, startAt, dueAt, requests };
    allOf(asker).push(feedback);
    return feedback;
  }

  // Serves both create and patch: `mustExist` is false for the first and true for the second, so
  // creating twice and patching nothing are both refused.
  function saveSettings({ id, settings: given }: SettingsArguments, asker: Asker, mustExist: boolean) {
    requireSelf(id, asker);
    if (settings.has(asker.user) !== mustExist) throw refuse(`The settings ${mustExist ? 'do not' : 'already'} exist.`);
    // Merges only the top level: a given `feedbackSettings` replaces the old one as a whole. `set`
    // returns the map, so the final `get` reads back what was saved.
    return settings.set(asker.user, { ...settings.get(asker.user), ...given, id }).get(asker.user);
  }

  return {
    performance: {
      typeDefs: FEEDBACK_SCHEMA,
      resolvers: {
        Query: {
          feedbackTopics: (_root, _arguments, asker) =>
            TOPICS.map(topic => {
              const asked = askedBy(asker, topic.id);
              const topicCount = { count: asked.length, latestUpdatedAt: asked[0]?.createdAt };
              const uniqueContexts = contextsOf(asker, topic.id).map(({ context }) => context);
              // Null instead of a count of zero for a topic the user hasn't asked about.
              const topicSummary = asked.length ? { topicCount, uniqueContexts } : null;
              return { ...topic, businessId: businessIdOf(asker.company), topicSummary };
            }),
          feedbackAttention: (_root, paging: Paging, asker) => paged(attentionOf(asker), paging),
          requestedFeedback: (_root, asked: Paging & { topicId: string; context?: string }, asker) =>
            paged(
              askedBy(asker, asked.topicId)
                .filter(({ context }) => !asked.context || isSame(context, asked.context))
                .map(feedback => feedbackAnswer(feedback, asker)),
              asked,
            ),
          feedbackById: (_root, { id }: { id: string }, asker) => {
            const feedback = ownFeedback(id, asker);
            // Clears the flags that `attentionOf` looks for, so the feedback leaves that list.
            // `ownFeedback` has already made sure that the reader is the person who asked.
            feedback.requests.forEach(request => (request.isUnread = false));
            return feedbackAnswer(feedback, asker);
          },
          feedbackRequestById: (_root, { requestId }: { requestId: string }, asker) => {
            const { feedback, request } = ownRequest(requestId, asker);
            return { ...request, feedback: feedbackAnswer(feedback, asker) };
          },
          topicContextSummariesBySubjectId: (
            _root,
            asked: Paging & { subjectId: string; topicId: string; searchContext?: string; exactContextMatch?: boolean },
            asker,
          ) => {
            requireSelf(asked.subjectId, asker);
            const search = asked.searchContext?.toLowerCase() ?? '';
            // Case never matters. "count" finds "Stock count" in the ordinary search, but an exact
            // match needs the whole context.
            const matches = ({ context }: { context: string }) =>
              asked.exactContextMatch ? isSame(context, search) : context.toLowerCase().includes(search);
            return paged(contextsOf(asker, asked.topicId).filter(matches), asked);
          },
          // Gives no settings for an employee who hasn't created any yet.
          getPerformancePersonSettingById: (_root, { id }: { id: string }, asker) => {
            requireSelf(id, asker);
            return settings.get(asker.user);
          },
          getTenantConfig: (_root, { id }: { id: string }, { company }) =>
            id === businessIdOf(company) ? { toxicWordsConfig: { warnEnabled: true, blockEnabled: true } } : null,
        },
        Mutation: {
          createFeedback: (_root, { input }: { input: NewFeedback }, asker) =>
            feedbackAnswer(create(input, asker), asker),
          answerFeedbackRequest: (
            _root,
            { requestId, answers }: { requestId: string; answers: PromptAnswer[] },
            asker,
          ) => {
            const { feedback, request } = ownRequest(requestId, asker);
            // An answer is final: completed requests are refused here just like cancelled ones.
            if (!isOpen(request)) throw refuse('The request takes no more answers.');
            checkAnswers(feedback.topic, answers);
            // Runs only after the checks, so invalid answers leave the request open. `isUnread`
            // puts the feedback on the attention list of the person who asked.
            Object.assign(request, { answers, status: RequestStatus.COMPLETED, updatedAt: now(), isUnread: true });
            return { ...request, feedback: feedbackAnswer(feedback, asker) };
          },
          updateFeedbackDueDate: (_root, { id, dueAt }: { id: string; dueAt: string }, asker) => {
            const feedback = ownFeedback(id, asker);
            if (instant(dueAt) <= now()) throw refuse('The due date has passed.');
            feedback.dueAt = instant(dueAt);
            return feedbackAnswer(feedback, asker);
          },
          createPerformancePersonSettingById: (_root, given: SettingsArguments, asker) =>
            saveSettings(given, asker, false),
          patchPerformancePersonSettingById: (_root, given: SettingsArguments, asker) =>
            saveSettings(given, asker, true),
          // Uses the same search and list as `checkAnswers`, so a blocked word reported here is
          // also one that gets an answer refused.
          getToxicWordsFromInput: (_root, { input }: { input: string }) => ({
            flaggedBlockWords: wordsIn(input, BLOCK_WORDS),
            flaggedWarnWords: wordsIn(input, WARN_WORDS),
          }),
          createN10nRequest: (_root, { recipientId, recipientEmail }: NotificationRequest, asker) => {
            const recipient = personById(asker.company, recipientId);
            // Limits reminders to people who still owe this user an answer. An unknown recipient
            // is undefined, equals no author and is refused below.
            const isAwaited = askedBy(asker).some(({ requests }) =>
              requests.some(request => request.author === recipient && isOpen(request)),
            );
            if (!isAwaited || recipient?.email !== recipientEmail) throw refuse('This person cannot be reminded.');
            // Nothing is sent or stored; the caller just gets a fresh id.
            return { id: crypto.randomUUID() };
          },
          // Gives an id only while somebody still has to answer and null otherwise, without saying
          // who is missing.
          anonymousNudgeResponse: (_root, { feedbackId }: { feedbackId: string }, asker) =>
            ownFeedback(feedbackId, asker).requests.some(isOpen) ? { id: crypto.randomUUID() } : null,
        },
      },
    },
  };
};
