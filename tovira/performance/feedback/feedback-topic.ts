/*
 * Turns the gateway's topic records into objects whose texts are already in the user's language. A
 * topic builds its current version, which builds its prompts, and each passes the translator down.
 * Names and questions are translated once, in the constructors, so after a change of language the
 * objects must be built again.
 */
import type { TranslationService } from '@frame/language';
import type { I18nContentDetail } from '../shared/i18n-content';
import { I18nPipe, type InterpolationValues } from '../shared/performance.pipes';
import type { FeedbackContext, PromptRecord, TopicRecord, TopicSummary, TopicVersionRecord } from './feedback-api';
import { FeedbackType, PromptResponseTypeEnum } from './feedback-enums';

export type Translator = Pick<TranslationService, 'instant' | 'currentLang'>;

/**
 * In the user's language, or in another region's variant: the app also has codes without a region, such as "fr". A text in
 * a foreign language is better than none.
 */
function localText(content: I18nContentDetail | null | undefined, { currentLang = '' }: Translator): string {
  // Lower case on both sides, so "fr-CA" and "fr-ca" count as the same language.
  const tags = content?.resources?.map(({ languageTag }) => languageTag?.toLowerCase() ?? '') ?? [];
  const wanted = currentLang.toLowerCase();
  // Compares just the part before the hyphen: with "fr" wanted and the tags "en-us" and "fr-ca",
  // this finds "fr-ca". It is used only if there is no exact match.
  const related = tags.find(tag => tag.split('-')[0] === wanted.split('-')[0]);
  const text = new I18nPipe().transform(content, tags.includes(wanted) ? wanted : related);
  // An empty text also falls through to the first resource that has one, whatever its language.
  // The result is an empty string if there is none.
  return text || (content?.resources?.find(resource => resource.text)?.text ?? '');
}

/** What feedback of a type is about, besides the person. */
export function contextKindOf(type: FeedbackType | null | undefined): 'skill' | 'project' | null {
  switch (type) {
    case FeedbackType.SKILL_FEEDBACK_FIRST_PERSON:
    case FeedbackType.SKILL_FEEDBACK_THIRD_PERSON:
      return 'skill';
    case FeedbackType.PROJECT_ASSESSMENT_FIRST_PERSON:
    case FeedbackType.PROJECT_ASSESSMENT_THIRD_PERSON:
      return 'project';
    // Other types, null and undefined have no context of their own.
    default:
      return null;
  }
}

/**
 * The skill wins if both names are set. Empty names are skipped too, so callers get undefined and
 * never an empty string.
 */
export const contextNameOf = (context: FeedbackContext | null | undefined): string | undefined =>
  context?.skillName || context?.projectName || undefined;

/** The values for the questions' placeholders that the context gives. */
export const contextValues = (context: string | null | undefined): InterpolationValues => ({
  SKILL_NAME: context,
  PROJECT_NAME: context,
});

/** A question, with its texts in the user's language. */
export class FeedbackPrompt {
  readonly id: string;
  readonly content: string;
  /** The kinds of answer that it takes, not the answers. */
  readonly responses: { responseType: PromptResponseTypeEnum; ratingScalePoints: string[] }[];
  readonly responseTypeText: string;

  constructor(record: PromptRecord, translate: Translator) {
    this.id = record.id;
    this.content = localText(record.content, translate);
    this.responses = (record.responses ?? []).map(({ responseType, ratingScalePoints }) => ({
      responseType,
      ratingScalePoints: ratingScalePoints?.map(point => localText(point, translate)) ?? [],
    }));
    // Must come after responses is set, because the responseType getter reads it. A prompt without
    // responses gets the open-ended text.
    this.responseTypeText = translate.instant(
      this.responseType === PromptResponseTypeEnum.RATING_SCALE
        ? 'mobile.perf.feedback.responseType.ratingScale'
        : 'mobile.perf.feedback.responseType.openEnded',
    );
  }

  get response(): FeedbackPrompt['responses'][number] | undefined {
    return this.responses[0];
  }

  get responseType(): PromptResponseTypeEnum | undefined {
    return this.response?.responseType;
  }
}

export class FeedbackTopicVersion {
  readonly name: string;
  readonly isAnonymous: boolean;
  readonly prompts: { prompt: FeedbackPrompt }[];

  constructor(
    record: TopicVersionRecord,
    translate: Translator,
    readonly type: FeedbackType,
  ) {
    this.name = localText(record.name, translate);
    this.isAnonymous = record.anonymous;
    this.prompts = (record.prompts ?? []).map(prompt => ({ prompt: new FeedbackPrompt(prompt, translate) }));
  }

  get numberOfQuestions(): number {
    return this.prompts.length;
  }
}

/** A template of questions, and how much the user has used it. */
export class FeedbackTopic {
  readonly id: string;
  readonly businessId: string | undefined;
  readonly type: FeedbackType;
  /**
   * The feedbackTopics query asks for this, but the topic inside a feedback comes without it. The
   * getters below then give 0 or null.
   */
  readonly topicSummary: TopicSummary | null | undefined;
  readonly currentVersion: FeedbackTopicVersion | null;

  constructor(
    record: TopicRecord,
    private readonly translate: Translator,
  ) {
    this.id = record.id;
    this.businessId = record.businessId;
    this.type = record.type;
    this.topicSummary = record.topicSummary;
    // The type is handed over from the topic, because the version's record doesn't carry one.
    this.currentVersion = record.currentVersion
      ? new FeedbackTopicVersion(record.currentVersion, translate, record.type)
      : null;
  }

  /** The topic's name, and the skill or project. */
  titleWith(context: string | undefined): string {
    const name = this.currentVersion?.name;
    // With only one of the two, that one is the title, without a label. With neither, the title is
    // empty.
    if (!name || !context) return name || context || '';
    return this.translate.instant('mobile.common.labelled', { label: name, value: context });
  }

  get count(): number {
    return this.topicSummary?.topicCount?.count ?? 0;
  }

  get numberOfUniqueContexts(): number {
    return this.topicSummary?.uniqueContexts?.length ?? 0;
  }

  get latestUpdatedAt(): string | null {
    return this.topicSummary?.topicCount?.latestUpdatedAt ?? null;
  }
}
