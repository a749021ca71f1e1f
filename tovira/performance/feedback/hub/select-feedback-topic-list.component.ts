import { Component, inject, input } from '@angular/core';
import { ZuvLabel } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { TimeDisplayService } from '../../core';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import type { FeedbackType } from '../feedback-enums';
import { contextKindOf, type FeedbackTopic } from '../feedback-topic';

type Forms = readonly [one: string, many: string];

/**
 * Each entry holds a singular and a plural key. `any` is required, as the fallback for topics
 * without a context kind and for lines that have no wording of their own for a skill or project.
 */
const COUNT_LINES = {
  'mobile.perf.feedback.askQuestions': {
    any: ['mobile.perf.feedback.askQuestions.one', 'mobile.perf.feedback.askQuestions'],
  },
  'mobile.perf.feedback.times': { any: ['mobile.perf.feedback.times.one', 'mobile.perf.feedback.times'] },
  'mobile.perf.feedback.contextCount': {
    any: ['mobile.perf.feedback.contextCount.one', 'mobile.perf.feedback.contextCount'],
    skill: ['mobile.perf.feedback.contextCount.skill.one', 'mobile.perf.feedback.contextCount.skill'],
    project: ['mobile.perf.feedback.contextCount.project.one', 'mobile.perf.feedback.contextCount.project'],
  },
} as const;

/** The topics that the user can ask about. */
@Component({
  selector: 'select-feedback-topic-list',
  imports: [PlaSharedModule, ZuvLabel],
  template: `
    <pla-section-heading [label]="'mobile.perf.feedback.types' | translate" />
    <div class="pla-surface pla-divided" role="list">
      @for (topic of feedbackTopicList(); track topic.id) {
        @let version = topic.currentVersion;
        <zuv-list-item [attr.data-automation]="'feedback-card-' + $index" (zuvListItemClicked)="selectTopic(topic)">
          <div class="first-line">
            <zuv-label class="zuv-line-primary">{{ version?.name }}</zuv-label>
            @if (topic.latestUpdatedAt) {
              <zuv-label class="time">{{ timeDisplayService.getEventTimeDiff(topic.latestUpdatedAt) }}</zuv-label>
            }
          </div>
          <zuv-label class="zuv-line-secondary">{{ countLine(topic) }}</zuv-label>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      } @empty {
        <zuv-list-item data-automation="no-feedback-template-card" tabindex="-1">
          <zuv-label class="zuv-line-primary">{{ 'mobile.perf.feedback.noTemplates' | translate }}</zuv-label>
        </zuv-list-item>
      }
    </div>
  `,
  styles: `
    .first-line {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      justify-content: space-between;
      gap: 0 var(--zuv_ref_spacing_08);
    }

    .time {
      color: var(--pla-quiet);
      font-size: 0.8125rem;
    }
  `,
})
export class SelectFeedbackTopicListComponent {
  protected readonly timeDisplayService = inject(TimeDisplayService);
  private readonly nav = inject(NavigationDataService);
  private readonly translate = inject(TranslationService);
  private readonly dialogs = inject(FeedbackDialogsService);

  readonly feedbackTopicList = input<readonly FeedbackTopic[] | null>();

  selectTopic(topic: FeedbackTopic): void {
    // The order matters: a topic about skills or projects goes to its context page even if it has
    // been asked before. Of the others, those with a count show their past requests first, and the
    // rest go straight to the questions.
    if (contextKindOf(topic.type)) this.nav.forward('FeedbackContextFormPage', { params: { topicId: topic.id } });
    else if (topic.count) this.dialogs.showPastRequests(topic);
    else void this.dialogs.askAbout(topic);
  }

  /** The finished text, not a key. */
  buildI18NKey(key: keyof typeof COUNT_LINES, count: number, type?: FeedbackType): string {
    // The wider type makes `skill` and `project` optional, so that any entry can be indexed by a
    // context kind, including those that hold only `any`.
    const lines: { any: Forms; skill?: Forms; project?: Forms } = COUNT_LINES[key];
    const [one, many] = lines[contextKindOf(type) ?? 'any'] ?? lines.any;
    // Only exactly 1 takes the singular, so 0 is worded with the plural key.
    return this.translate.instant(count === 1 ? one : many, { count });
  }

  protected countLine({ numberOfUniqueContexts: contexts, count, currentVersion: version }: FeedbackTopic): string {
    // Zero or missing numbers fall through to the next line. With 2 contexts and a count of 9, the
    // text speaks of the 2 contexts; with no contexts and a count of 1, it uses the singular of
    // "times".
    if (contexts) return this.buildI18NKey('mobile.perf.feedback.contextCount', contexts, version?.type);
    if (count) return this.buildI18NKey('mobile.perf.feedback.times', count, version?.type);
    return this.buildI18NKey('mobile.perf.feedback.askQuestions', version?.numberOfQuestions ?? 0);
  }
}
