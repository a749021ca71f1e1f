/*
 * Holds the topics people can ask feedback on, with their questions in English and French, and
 * builds the feedback each company starts with. `seedFeedback` goes through the demo users and
 * calls its inner `ask` once per record. The number of records so far goes into the ids and the
 * choice of answers, so adding or moving a call changes those of the records after it. Nothing is
 * drawn at random, and times are set relative to the present.
 */
import { findPerson, hoursAgo, isUser, type Company, type Person } from '@stand-ins/records';
import type { PromptAnswer, PromptRecord, TopicVersionRecord } from '@tovira/performance/feedback/feedback-api';
import { FeedbackType, PromptResponseTypeEnum, RequestStatus } from '@tovira/performance/feedback/feedback-enums';
import { inLanguageOf } from '../../reader-language';
import { hasPermission } from './people';

/**
 * Makes `responses` mandatory, so code can read the first response of a question without a null
 * check.
 */
type Question = PromptRecord & { responses: NonNullable<PromptRecord['responses']> };

export interface Topic {
  id: string;
  type: FeedbackType;
  currentVersion: Omit<TopicVersionRecord, 'prompts'> & { prompts: Question[] };
}

/**
 * One person's part in a feedback: `answers` stays empty until the status is COMPLETED.
 */
interface StoredRequest {
  requestId: string;
  author: Person;
  status: RequestStatus;
  updatedAt: string;
  answers: PromptAnswer[];
  /** Whether the person who asked hasn't read the answers yet. */
  isUnread?: boolean;
}

/**
 * Times are ISO texts in UTC, which other code compares as plain strings. `initiator` and the
 * authors are the company's own person objects and are compared by identity, so don't store
 * copies.
 */
export interface StoredFeedback {
  id: string;
  topic: Topic;
  context?: string;
  initiator: Person;
  createdAt: string;
  startAt: string;
  dueAt: string;
  requests: StoredRequest[];
}

/**
 * Words from this list are only reported, while an answer with a word from `BLOCK_WORDS` is
 * refused.
 */
export const WARN_WORDS = ['lazy', 'sloppy', 'careless', 'useless'];
export const BLOCK_WORDS = ['idiot', 'stupid', 'moron'];

/**
 * Numbers the texts in the order they are created while the module loads, so each gets its own id.
 */
let texts = 0;
const text = (english: string, french: string) => ({
  id: `text-${++texts}`,
  resources: [
    { languageTag: 'en-US', text: english },
    { languageTag: 'fr-CA', text: french },
  ],
});

/**
 * Runs from worst to best. Answers store the position in this list, so reordering it changes what
 * they say.
 */
const QUALITY = [
  text('Poor', 'Faible'),
  text('Fair', 'Passable'),
  text('Good', 'Bien'),
  text('Very good', 'Très bien'),
  text('Excellent', 'Excellent'),
];
const FREQUENCY = [
  text('Never', 'Jamais'),
  text('Rarely', 'Rarement'),
  text('Often', 'Souvent'),
  text('Always', 'Toujours'),
];

/**
 * Having no `ratingScalePoints` is what marks a question as one for free text, both when answers
 * are made up and when they are checked.
 */
const open = (id: string, english: string, french: string): Question => ({
  id,
  content: text(english, french),
  responses: [{ responseType: PromptResponseTypeEnum.OPEN_ENDED }],
});
const rating = (id: string, english: string, french: string, ratingScalePoints = QUALITY): Question => ({
  id,
  content: text(english, french),
  responses: [{ responseType: PromptResponseTypeEnum.RATING_SCALE, ratingScalePoints }],
});

const GENERAL: Topic = {
  id: 'general',
  type: FeedbackType.GENERAL_FEEDBACK,
  currentVersion: {
    name: text('Working with me', 'Travailler avec moi'),
    anonymous: false,
    prompts: [
      open('keep', 'What should I keep doing?', 'Que devrais-je continuer à faire?'),
      open('change', 'What could I do differently?', 'Que pourrais-je faire autrement?'),
      rating('teamwork', 'How would you rate my teamwork?', 'Comment évaluez-vous mon travail d’équipe?'),
    ],
  },
};
/**
 * The placeholder stays in the text as it is; the skill itself travels separately, as the context
 * of the feedback.
 */
const SKILLS: Topic = {
  id: 'skills',
  type: FeedbackType.SKILL_FEEDBACK_FIRST_PERSON,
  currentVersion: {
    name: text('Skills', 'Compétences'),
    anonymous: false,
    prompts: [
      rating('skill-level', 'How would you rate me at {{SKILL_NAME}}?', 'Comment m’évaluez-vous en {{SKILL_NAME}}?'),
      open('skill-advice', 'How can I get better at {{SKILL_NAME}}?', 'Comment puis-je m’améliorer en {{SKILL_NAME}}?'),
    ],
  },
};
const PROJECTS: Topic = {
  id: 'projects',
  type: FeedbackType.PROJECT_ASSESSMENT_FIRST_PERSON,
  currentVersion: {
    name: text('Projects', 'Projets'),
    anonymous: false,
    prompts: [
      rating(
        'project-part',
        'How was my part in {{PROJECT_NAME}}?',
        'Comment était ma contribution à {{PROJECT_NAME}}?',
      ),
      open('project-advice', 'What should I take into the next project?', 'Que retenir pour le prochain projet?'),
    ],
  },
};
/**
 * The only anonymous topic, so it is the one for which `feedbackAnswer` hides who wrote what.
 */
const LEADERSHIP: Topic = {
  id: 'leadership',
  type: FeedbackType.LEADERSHIP_PULSE,
  currentVersion: {
    name: text('Leadership pulse', 'Pouls du leadership'),
    anonymous: true,
    prompts: [
      rating(
        'listens',
        'Does {{SUBJECT_FIRST_NAME}} listen to your ideas?',
        '{{SUBJECT_FIRST_NAME}} écoute vos idées?',
        FREQUENCY,
      ),
      open(
        'support',
        'How could {{SUBJECT_FIRST_NAME}} support you better?',
        'Comment {{SUBJECT_FIRST_NAME}} peut mieux vous soutenir?',
      ),
    ],
  },
};

export const TOPICS = [GENERAL, SKILLS, PROJECTS, LEADERSHIP];

const REMARKS = [
  'You explain things calmly, even when the shift is hectic.',
  'Ask for help a little earlier. We are glad to give it.',
  'Your handover notes save the rest of us a lot of time.',
  'Speak up more in the team meeting: your ideas are good.',
  'Share the plan a day earlier, so that everybody can prepare.',
  'You notice problems before they grow.',
];

const daysAgo = (days: number) => hoursAgo(days * 24).toISOString();

/**
 * Ratings fall on the three best points: seed 4 on a scale of five gives 5 - 1 - 1 = 3, "Very
 * good". Remarks move on by two per seed and one per question, so seed 4 at index 1 gives 9 % 6 =
 * 3, the fourth remark.
 */
function madeUpAnswers({ currentVersion }: Topic, seed: number): PromptAnswer[] {
  return currentVersion.prompts.map(({ id, responses: [{ ratingScalePoints }] }, index) =>
    ratingScalePoints
      ? { promptId: id, selectionIndex: ratingScalePoints.length - 1 - (seed % 3) }
      : { promptId: id, unstructured: REMARKS[(seed * 2 + index) % REMARKS.length] },
  );
}

/**
 * Every demo user has requested feedback and has been asked for some. Administrators have so many that both lists have
 * a second page.
 */
export function seedFeedback(company: Company): StoredFeedback[] {
  const all: StoredFeedback[] = [];
  const { COMPLETED, OPEN, CANCELLED } = RequestStatus;
  const ask = (initiator: Person, topic: Topic, days: number, asked: [Person, RequestStatus][], context?: string) => {
    // Ids count within one company and repeat in the next, so they are only unique together with
    // the company.
    const id = `feedback-${all.length + 1}`;
    // An open request keeps the time it was asked, and the others changed a day later. Completed
    // ones count as unread if asked less than 5 days ago: those from day 3 do, those from day 9
    // don't.
    const requests = asked.map(([author, status], index) => ({
      requestId: `${id}-${index + 1}`,
      author,
      status,
      updatedAt: daysAgo(status === OPEN ? days : days - 1),
      answers: status === COMPLETED ? madeUpAnswers(topic, all.length + index) : [],
      isUnread: status === COMPLETED && days < 5,
    }));
    const createdAt = daysAgo(days);
    // Pushed last, because the id and the seeds above rely on the length before this record. It
    // falls due 14 days after it was created.
    all.push({ id, topic, context, initiator, createdAt, startAt: createdAt, dueAt: daysAgo(days - 14), requests });
  };

  // Only people who can't sign in, so that the demo users' data doesn't depend on each other.
  const others = company.people.filter(person => !isUser(person) && hasPermission(person) && !person.isNewHire);
  for (const user of company.people.filter(isUser).filter(person => hasPermission(person) && !person.isNewHire)) {
    const isClose = (person: Person) =>
      person.managerEeid === user.managerEeid || findPerson(company, person.managerEeid) === user;
    // Close colleagues come first, and the rest follow so that small teams still have enough
    // people to ask.
    const colleagues = [...others.filter(isClose), ...others.filter(person => !isClose(person))];
    // Pairs the first colleagues with the statuses in order. With fewer colleagues than statuses,
    // the surplus statuses are dropped.
    const asked = (...statuses: RequestStatus[]) =>
      colleagues.slice(0, statuses.length).map((person, index): [Person, RequestStatus] => [person, statuses[index]]);
    const { role } = user.account;
    const say = (text: string) => inLanguageOf(user, text);

    ask(user, GENERAL, 3, asked(COMPLETED, COMPLETED, COMPLETED, COMPLETED, OPEN, CANCELLED));
    for (let round = 1; round <= (role === 'administrator' ? 24 : 2); round++) {
      ask(user, GENERAL, round * 45, asked(COMPLETED, COMPLETED, COMPLETED));
    }
    // Covers authors who have since left, whom `feedbackAnswer` shows as null.
    const former = company.people.filter(person => person.terminatedOn && person.managerEeid === user.eeid);
    if (former.length)
      ask(user, GENERAL, 130, [
        ...asked(COMPLETED, COMPLETED),
        ...former.map((person): [Person, RequestStatus] => [person, COMPLETED]),
      ]);
    ask(user, SKILLS, 9, asked(COMPLETED, OPEN, OPEN), say('Problem solving'));
    ask(user, SKILLS, 70, asked(COMPLETED, COMPLETED), say('Presenting'));
    if (role !== 'employee') ask(user, LEADERSHIP, 6, asked(COMPLETED, OPEN, COMPLETED, COMPLETED, COMPLETED));
    // Here the colleagues ask and the user has yet to answer. Even positions give general feedback
    // and odd ones a project: index 0 was asked 1 day ago, index 1 5 days ago.
    colleagues.slice(0, role === 'administrator' ? 23 : 2).forEach((colleague, index) => {
      if (index % 2) ask(colleague, PROJECTS, index + 4, [[user, OPEN]], say('Stock count'));
      else ask(colleague, GENERAL, index + 1, [[user, OPEN]]);
    });
  }
  return all;
}
