/*
 * Shows the chosen people with buttons to add and remove them, and offers a person search in a
 * drawer. The component does not keep the list itself: each addition or removal emits a complete
 * new list through respondentListUpdate, and the host has to pass it back as personList before it
 * appears. The search is given two subjects, whose events end in the same output as the remove
 * buttons. `isExpanded` decides whether the drawer has any content.
 */
import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  input,
  output,
  signal,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { ZuvAssistiveMessage, ZuvLabel, ZuvList } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { Subject } from 'rxjs';
import { FEEDBACK_PERMISSION, type PerformanceUser } from '../../core';
import { PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { PersonSearchModalModule } from '../../shared/person-search/person-search-modal.module';
import { MAX_RESPONDENTS } from '../feedback-api';

/** The people to ask. The host shows `drawer` outside its scrolling content, which would clip it. */
@Component({
  selector: 'pla-feedback-respondent-selection-form',
  imports: [PlaSharedModule, PerformanceFullNamePipe, PersonSearchModalModule, ZuvAssistiveMessage, ZuvLabel, ZuvList],
  template: `
    <h2>{{ 'mobile.perf.feedback.whoShouldGiveFeedback' | translate }}</h2>
    @if (displayPrivacyNote()) {
      <p>{{ 'mobile.perf.feedback.searchForAPersonPrivacyNote' | translate }}</p>
    }
    <zuv-button #add emphasis="mid" parentIcon="add" (zuvMenuTrigger)="handleAddPeople()">
      {{ 'mobile.perf.feedback.addPeople' | translate }}
    </zuv-button>
    @if (isMissing()) {
      <zuv-assistive-message type="error" role="alert"
        ><p>{{ 'pellora.Required' | translate }}</p></zuv-assistive-message
      >
    }
    <zuv-list noNegativeMargin>
      @for (person of personList(); track person.id) {
        @let name = person | performanceFullName;
        <zuv-list-item hasDivider>
          <pla-person-avatar slot="left" aria-hidden="true" [employeeId]="person.id" [initials]="name | plaInitials" />
          <zuv-label class="zuv-line-primary">{{ name }}</zuv-label>
          <zuv-button
            slot="right"
            emphasis="low"
            iconOnly
            [attr.aria-label]="'pellora.RemoveButton' | translate"
            [description]="name"
            (zuvMenuTrigger)="handlePersonRemoved(person)">
            <zuv-icon slot="icon-only" name="close" />
          </zuv-button>
        </zuv-list-item>
      }
    </zuv-list>

    <ng-template #drawer>
      @if (isExpanded()) {
        <pla-drawer isExpanded (keydown.escape)="handleClosePersonSearch()">
          <pla-performance-person-search
            inset
            selectable
            displayEmptyState
            [selectedPersonList]="personList()"
            [excludedPersonList]="excludedPersonList()"
            [filterOptions]="FILTER_OPTIONS"
            [personAdded$]="personAdded$"
            [personRemoved$]="personRemoved$"
            [maxSelectable]="MAX_RESPONDENTS"
            [placeholder]="'mobile.perf.feedback.request.searchForAPerson' | translate"
            (backButtonClicked)="handleClosePersonSearch()" />
        </pla-drawer>
      }
    </ng-template>
  `,
  styleUrl: './step.css',
})
export class FeedbackRespondentSelectionFormComponent {
  private readonly injector = inject(Injector);
  private readonly addButton = viewChild.required<unknown, ElementRef<HTMLElement>>('add', { read: ElementRef });

  readonly displayPrivacyNote = input<boolean | undefined>(false);
  readonly personList = input<readonly PerformanceUser[]>([]);
  readonly excludedPersonList = input<readonly string[]>([]);
  /** Shows that somebody has to be chosen. */
  readonly isMissing = input(false);
  readonly respondentListUpdate = output<PerformanceUser[]>();

  /**
   * Repeated as a field because a template cannot reach the constants of its module; the same goes
   * for FILTER_OPTIONS.
   */
  readonly MAX_RESPONDENTS = MAX_RESPONDENTS;
  readonly FILTER_OPTIONS = FEEDBACK_PERMISSION;
  /**
   * Undefined until the view has been created, which the host has to allow for before it renders
   * the template.
   */
  readonly drawer = viewChild<TemplateRef<unknown>>('drawer');
  readonly isExpanded = signal(false);
  readonly personAdded$ = new Subject<PerformanceUser>();
  readonly personRemoved$ = new Subject<PerformanceUser>();

  constructor() {
    // Taking the person out first rules out duplicates: adding A to [A, B] emits [B, A]. The new
    // list builds on personList() as last bound, so the host has to write back one change before
    // the next arrives, or the first is lost.
    this.personAdded$.subscribe(person => this.respondentListUpdate.emit([...this.without(person), person]));
    this.personRemoved$.subscribe(person => this.handlePersonRemoved(person));
  }

  handleAddPeople(): void {
    this.isExpanded.set(true);
  }

  handleClosePersonSearch(): void {
    this.isExpanded.set(false);
    const button = this.addButton().nativeElement;
    // Focus waits for the next render, which removes the drawer's content, and returns to the
    // button that opened it. The injector is passed explicitly because an event handler has no
    // injection context.
    afterNextRender(() => button.focus(), { injector: this.injector });
  }

  handlePersonRemoved(person: PerformanceUser): void {
    this.respondentListUpdate.emit(this.without(person));
  }

  /**
   * Returns a new array and leaves the host's array untouched. It compares ids, so a different
   * object for the same person is matched too.
   */
  private without({ id }: PerformanceUser): PerformanceUser[] {
    return this.personList().filter(person => person.id !== id);
  }
}
