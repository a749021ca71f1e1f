/*
 * Serves one fixed form that asks employees about their state after a storm, takes their consent
 * to share the answers, and accepts the answers. The consents are a set in memory that the three
 * routes share: the form shows the consent as required until it is given, and answers are refused
 * without it. Answers are checked against the form's own questions and decide which feedback comes
 * back, but they aren't stored.
 */
import type { FastifyRequest } from 'fastify';
import { findPerson, fullName, type Person } from '@stand-ins/records';
import {
  type Answer,
  ChoiceType,
  type ConsentAnswer,
  CONTACT_SUPERVISOR,
  type ContinuityForm,
  ContinuityPath,
  isAsked,
  type SubmissionResponse,
} from '@tovira/people/continuity/continuity-api';
import { forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { check, codes } from './record-rules';

/**
 * Ties 'needs' to the answer HELP. Since 'care' depends on MED in 'needs', the three questions
 * form a chain.
 */
const askedAfter = { questionId: 'status', choice: 'HELP' };
/**
 * Question ids are the keys of the answers and must be unique across the steps, which are
 * flattened for checking. Choice codes need to be unique only within their question: HOME occurs
 * in both 'needs' and 'work'. The handler below reads 'status' and its code SAFE literally, so
 * they must change together.
 */
const FORM: ContinuityForm['formData'] = {
  id: 'severe-weather',
  steps: [
    {
      text: 'Your safety',
      questionGroups: [
        {
          id: 'status',
          text: 'Are you safe after the storm?',
          choiceType: ChoiceType.SINGLE,
          required: true,
          choices: codes({ SAFE: 'I am safe', HELP: 'I need help' }),
        },
        {
          id: 'needs',
          text: 'What do you need?',
          choiceType: ChoiceType.MULTI,
          required: true,
          askedAfter,
          choices: codes({ MED: 'Medical care', HOME: 'A place to stay', RIDE: 'Transport' }),
        },
        {
          id: 'care',
          text: 'What has happened to you?',
          choiceType: ChoiceType.FREE_TEXT,
          required: true,
          askedAfter: { questionId: 'needs', choice: 'MED' },
        },
      ],
    },
    {
      text: 'Your work',
      questionGroups: [
        {
          id: 'work',
          text: 'Where can you work?',
          choiceType: ChoiceType.SINGLE_SELECT,
          required: true,
          choices: codes({ SITE: 'On site', HOME: 'From home', NONE: 'Not at present' }),
        },
        {
          id: 'back',
          text: 'Expected return',
          choiceType: ChoiceType.DATE,
          askedAfter: { questionId: 'work', choice: 'NONE' },
        },
        { id: 'more', text: 'Anything else?', choiceType: ChoiceType.FREE_TEXT },
      ],
    },
  ],
};

function checkOpen({ params }: FastifyRequest): void {
  if (!['current', FORM.id].includes((params as { formId: string }).formId)) throw notFound('No such form is open.');
}

/** The form that asks employees how they are. */
export const continuityArea: MakeGatewayArea = () => {
  const consenting = new Set<Person>();
  return {
    routes(gateway) {
      gateway.get(ContinuityPath.form, (request): ContinuityForm => {
        checkOpen(request);
        const text = 'Your answers are shared with your manager and with HR, so that they can help you.';
        return { consents: [{ id: 'sharing', text, required: !consenting.has(request.user) }], formData: FORM };
      });

      gateway.post<{ Body?: ConsentAnswer }>(ContinuityPath.consents, request => {
        checkOpen(request);
        check(request.body?.consentIds?.includes('sharing'), 'No such consent.');
        // Consent can be withdrawn: anything but a truthy accepted removes the user. Repeating
        // either request changes nothing, as this is a set.
        consenting[request.body?.accepted ? 'add' : 'delete'](request.user);
        return {};
      });

      gateway.post<{ Body?: { answers?: Record<string, Answer> } }>(
        ContinuityPath.responses,
        (request): SubmissionResponse => {
          checkOpen(request);
          if (!consenting.has(request.user)) throw forbidden('The consent is missing.');
          const answers = request.body?.answers ?? {};
          const questions = FORM.steps.flatMap(step => step.questionGroups);
          for (const question of questions) {
            // Brings a single code and a list into one shape: 'SAFE' becomes ['SAFE'], and ['MED',
            // 'RIDE'] stays as it is. A missing answer becomes [], which passes this check and is
            // left to the next one.
            const chosen = [answers[question.id] ?? []].flat();
            check(
              !question.choices || chosen.every(code => question.choices?.some(choice => choice.code === code)),
              `"${question.text}" is answered with the codes of its choices.`,
            );
            // The length covers both shapes, so '' and [] count as no answer. A required question
            // may be left out as long as isAsked says that it isn't asked.
            check(
              !question.required || !isAsked(question, answers, questions) || answers[question.id]?.length,
              `"${question.text}" has no answer.`,
            );
          }
          // This comes after the loop, so even someone who is safe must have answered the required
          // questions about work.
          if (answers['status'] === 'SAFE')
            return {
              feedbackType: 'thanks',
              line1Text: 'mobile.people.wfc.gladYouAreSafe',
              line2Text: 'mobile.people.wfc.answersSent',
            };
          // If there is no manager or the manager has no phone, the list is empty and the buttons
          // are switched off, but the advice is still given.
          const manager = findPerson(request.company, request.user.managerEeid);
          const phoneNumbers = manager?.phone ? [{ name: fullName(manager), number: manager.phone }] : [];
          return {
            feedbackType: CONTACT_SUPERVISOR,
            line1Text: 'mobile.people.wfc.contactSupervisor',
            line2Text: 'mobile.people.wfc.emergency',
            showPhoneNumberButtons: phoneNumbers.length > 0,
            phoneNumbers,
          };
        },
      );
    },
  };
};
