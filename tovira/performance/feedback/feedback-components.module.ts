/*
 * Bundles the feedback components so that an NgModule can import them together, along with what
 * FeedbackUiModule exports.
 */
import { NgModule } from '@angular/core';
import { SelectFeedbackTopicListComponent } from './hub/select-feedback-topic-list.component';
import { FeedbackDateSelectionFormComponent } from './request/feedback-date-selection-form.component';
import { FeedbackRequestWizardComponent } from './request/feedback-request-wizard.component';
import { FeedbackRespondentSelectionFormComponent } from './request/feedback-respondent-selection-form.component';
import { FeedbackPromptListComponent } from './summary/feedback-prompt-list.component';
import { FeedbackRequestSummaryComponent } from './summary/feedback-request-summary.component';
import { FeedbackUiModule } from './ui/feedback-ui.module';

/**
 * Used for both imports and exports, since Angular lets a module export a standalone component
 * only if it also imports it. A component added here is therefore available to importing modules
 * at once.
 */
const COMPONENTS = [
  FeedbackDateSelectionFormComponent,
  FeedbackPromptListComponent,
  FeedbackRequestSummaryComponent,
  FeedbackRequestWizardComponent,
  FeedbackRespondentSelectionFormComponent,
  SelectFeedbackTopicListComponent,
];

/** For NgModules that show feedback. This app's pages import the components one by one. */
@NgModule({ imports: COMPONENTS, exports: [COMPONENTS, FeedbackUiModule] })
export class FeedbackComponentsModule {}
