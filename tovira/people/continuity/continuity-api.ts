/** Paths and records of the workforce continuity form. Plain data: the stand-in gateway imports this file. */
import { memberOf } from '@frame/http/lenient-reading';

/** ":formId" may be "current". A closed form is answered with 404 or 410. */
export const ContinuityPath = {
  /** GET returns a `ContinuityForm`. */
  form: '/api/v1/workforce-continuity/forms/:formId',
  /** POST of a `ConsentAnswer`. */
  consents: '/api/v1/workforce-continuity/forms/:formId/consents',
  /** POST of {`answers`} returns a `SubmissionResponse`, or nothing. */
  responses: '/api/v1/workforce-continuity/forms/:formId/responses',
} as const;

export enum ChoiceType {
  SINGLE = 'SINGLE',
  MULTI = 'MULTI',
  FREE_TEXT = 'FREE_TEXT',
  DATE = 'DATE',
  SINGLE_SELECT = 'SINGLE_SELECT',
}

export interface Question {
  id: string;
  text: string;
  choiceType: ChoiceType;
  required?: boolean;
  choices?: { code: string; description: string }[];
  /** Asked only after this answer to an earlier question. */
  askedAfter?: { questionId: string; choice: string };
}

export interface Consent {
  id: string;
  text: string;
  /** False once the user has given it. */
  required: boolean;
}

export interface ConsentAnswer {
  consentIds: string[];
  accepted: boolean;
}

export interface ContinuityForm {
  consents?: Consent[] | null;
  formData: { id: string; steps: { text: string; questionGroups: Question[] }[] };
}

export type Answer = string | string[] | null;

export const CONTACT_SUPERVISOR = 'contactSupervisor';

export interface SubmissionResponse {
  feedbackType?: string;
  /** Translation keys or texts. */
  line1Text?: string;
  line2Text?: string;
  customReplyText?: string;
  showPhoneNumberButtons?: boolean;
  phoneNumbers?: { name: string; number: string }[];
}

/** The form with `ChoiceType`s, which servers may write as "freeText", too. Unknown ones stay. */
export const withKnownKinds = ({ formData, ...form }: ContinuityForm): ContinuityForm => ({
  ...form,
  formData: {
    ...formData,
    steps: formData.steps.map(step => ({
      ...step,
      questionGroups: (step.questionGroups ?? []).map(question => ({
        ...question,
        choiceType: memberOf(ChoiceType, question.choiceType) ?? question.choiceType,
      })),
    })),
  },
});

/** A question is asked only if the one that it depends on is. That one may still have an answer from before. */
export function isAsked(question: Question, answers: Record<string, Answer | undefined>, all: Question[]): boolean {
  const { askedAfter } = question;
  if (!askedAfter) return true;
  const others = all.filter(other => other !== question);
  const earlier = others.find(({ id }) => id === askedAfter.questionId);
  return (
    [answers[askedAfter.questionId]].flat().includes(askedAfter.choice) &&
    (!earlier || isAsked(earlier, answers, others))
  );
}
