/*
 * Bundles the shared card with the feedback controls, so that one import brings them all.
 */
import { NgModule } from '@angular/core';
import { CardComponent } from '../../shared/card.component';
import { FeedbackCardCarouselComponent } from './feedback-card-carousel.component';
import { LongTextComponent } from './long-text.component';
import { RatingQuestionComponent } from './rating-question.component';
import { TextAreaHighlightComponent } from './text-area-highlight.component';

/**
 * One list serves both imports and exports, because an Angular module can export a standalone
 * component only if it imports it, too.
 */
const COMPONENTS = [
  CardComponent,
  FeedbackCardCarouselComponent,
  LongTextComponent,
  RatingQuestionComponent,
  TextAreaHighlightComponent,
];

@NgModule({ imports: COMPONENTS, exports: COMPONENTS })
export class FeedbackUiModule {}
