/*
 * Bundles the building blocks of the inbox's detail screens, so that a screen gets them all with
 * one import.
 */
import { NgModule } from '@angular/core';
import { ApproverActivityComponent } from './approver-activity.component';
import { InboxDetailChangeComponent } from './inbox-detail-change.component';
import { InboxDetailHeadingComponent } from './inbox-detail-heading.component';
import { InboxDetailPersonComponent } from './inbox-detail-person.component';
import { InboxDetailComponent } from './inbox-detail.component';
import { InboxItemFrameComponent } from './inbox-item-frame.component';
import { UnifiedInboxDetailComponent } from './unified-inbox-detail.component';

/**
 * Standalone components are imported by a module, not declared, so one list serves for both. Those
 * that use one another import each other's files directly; through this module the files would
 * import in a circle.
 */
const COMPONENTS = [
  ApproverActivityComponent,
  InboxDetailChangeComponent,
  InboxDetailComponent,
  InboxDetailHeadingComponent,
  InboxDetailPersonComponent,
  InboxItemFrameComponent,
  UnifiedInboxDetailComponent,
];

@NgModule({ imports: COMPONENTS, exports: COMPONENTS })
export class InboxComponentsModule {}
