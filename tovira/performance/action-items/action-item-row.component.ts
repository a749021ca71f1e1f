/*
 * Shows one action item as a checkbox with its title, people and date, and hands ticks and the
 * menu to ActionItemActions. The tick on screen is the user's pending choice if there is one,
 * otherwise the state of the last confirmed item. That item starts as the input and is replaced by
 * the result of each write. Taps are chained on one promise, so a write starts from the item that
 * the one before it left.
 */
import { Component, booleanAttribute, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { ZuvCheckbox, ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaDatePipe, PlaSharedModule, daysBetween, endOfDay } from '@tovira/ui';
import { TimeDisplayService, type ListedPerson } from '../core';
import { PerformanceFirstNamePipe } from '../shared/performance.pipes';
import { ActionItemActions } from './action-item-actions.service';
import type { ActionItem } from './action-items-api';
import { dueDayOf, dueSectionOf } from './due-days';

/** An item with its checkbox and menu. A ticked row stays in its list, so that the user can undo a slip. */
@Component({
  selector: 'pla-action-item-row',
  host: { role: 'listitem' },
  imports: [PlaSharedModule, ZuvCheckbox, ZuvProgressCircular],
  template: `
    @let item = confirmed();
    @let isBeingDeleted = actions.deleting().includes(item.id);
    <zuv-checkbox
      [checked]="wanted() ?? !!item.completedAt"
      [disabled]="isBeingDeleted"
      (zuvCheckboxChanged)="toggleComplete($event)">
      <span class="title">{{ item.title }}</span>
      <span class="detail">{{ whoText() }}</span>
      @if (item.completedAt) {
        <span class="detail">{{
          'mobile.perf.feedback.completedDate'
            | translate: { date: timeDisplayService.getEventTimeDiff(item.completedAt) }
        }}</span>
      } @else if (item.dueDate) {
        <span class="detail" [class.overdue]="dueSectionOf(item) === 'OVERDUE'">
          {{ 'mobile.perf.actionItems.dueDate.subtitle' | translate: { date: dueText(item) } }}
        </span>
      }
    </zuv-checkbox>
    @if (hasMenu()) {
      <zuv-button
        emphasis="low"
        iconOnly
        [attr.aria-label]="'mobile.perf.actionItems.actions.open' | translate: { title: item.title }"
        [attr.aria-busy]="isBeingDeleted"
        (zuvMenuTrigger)="isBeingDeleted || actions.showMenu(confirmed, getActionItemDetail(), withPerson())">
        @if (isBeingDeleted) {
          <zuv-progress-circular slot="icon-only" indeterminate size="small" aria-hidden="true" />
        } @else {
          <zuv-icon slot="icon-only" name="menu-overflow" />
        }
      </zuv-button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_08);
      padding: var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_08) var(--zuv_ref_spacing_08) 12px;
    }

    zuv-checkbox {
      min-width: 0;
    }

    /* The texts can be read before the element has loaded. */
    zuv-checkbox:not(.hydrated) {
      visibility: visible;
    }

    zuv-button {
      flex: none;
    }

    span {
      display: block;
      overflow-wrap: anywhere;
    }

    .detail {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }

    .overdue {
      color: var(--zuv_sys_color_text_important_onLight);
    }
  `,
})
export class ActionItemRowComponent {
  private readonly translation = inject(TranslationService);
  private readonly firstName = inject(PerformanceFirstNamePipe);
  protected readonly actions = inject(ActionItemActions);
  protected readonly timeDisplayService = inject(TimeDisplayService);
  private readonly dates = inject(PlaDatePipe);
  /**
   * A template reaches only members of its class, so the imported function needs this field.
   */
  protected readonly dueSectionOf = dueSectionOf;

  readonly actionItem = input.required<ActionItem>();
  readonly people = input.required<readonly ListedPerson[]>();
  /** Set if the list has the items with this person; otherwise it has all the user's own. */
  readonly participantId = input<string>();
  /**
   * The transform lets the bare attribute `hasMenu` count as true.
   */
  readonly hasMenu = input(false, { transform: booleanAttribute });

  protected readonly withPerson = computed(() => !!this.participantId());
  /**
   * A writable copy of the input: the result of a write goes in here, and a new item from the
   * parent replaces it. showMenu gets this signal itself, not the item of the moment.
   */
  protected readonly confirmed = linkedSignal(this.actionItem);
  /** What the user has chosen, until the gateway has confirmed it. */
  protected readonly wanted = signal<boolean | null>(null);
  /**
   * The end of the chain of writes. The actions must resolve with an item even after a refusal,
   * because a rejected promise would skip the callbacks chained behind it.
   */
  private writes = Promise.resolve();

  /** "today", "2 days ago" or "Jan 5, 2027". */
  protected dueText(item: ActionItem): string {
    // Call this only with an item that has a due date, as the template does; without one, dueDayOf
    // returns null.
    const day = dueDayOf(item.dueDate)!;
    // On January 4, an item due on the 6th is two days off and gets a date, while one due on the
    // 5th gets a relative text.
    if (daysBetween(new Date(), day) > 1) return this.dates.transform(day);
    // A day that is not over is measured to its end. Measured from its start, an item due today
    // would seem to be past.
    return this.timeDisplayService.getEventTimeDiff(dueSectionOf(item) === 'OVERDUE' ? day : endOfDay(day));
  }

  protected whoText(): string {
    const { assignee, subject } = this.actionItem();
    // The fallback covers both an id that is not among the people and a person for whom the pipe
    // gives an empty name.
    const nameOf = (id: string) =>
      this.firstName.transform(this.people().find(({ uuid }) => uuid === id)) ||
      this.translation.instant('mobile.perf.formerColleague');
    const text = (key: string, id: string) => this.translation.instant(key, { name: nameOf(id) });
    // Without a participant the rows belong to different meetings, so the subject is named,
    // whoever has to do the item.
    if (!this.withPerson()) return text('mobile.perf.actionItems.withPerson', subject);
    return text(
      assignee === this.participantId() ? 'mobile.perf.actionItems.assignedTo' : 'mobile.perf.actionItems.assignedToMe',
      assignee,
    );
  }

  protected getActionItemDetail(): string {
    return `${this.actionItem().title} — ${this.whoText()}`;
  }

  /** Quick taps are sent one after the other, so that the last one wins. */
  protected toggleComplete({ target, detail }: CustomEvent<{ checked: unknown }>): void {
    // Anything but a plain true counts as an untick.
    const completed = detail.checked === true;
    this.wanted.set(completed);
    // The item is read when the write's turn comes, not at the tap. After a quick tick and untick,
    // the second write therefore gets the item that the first has completed.
    const write = this.writes.then(async () => {
      const item = this.confirmed();
      this.confirmed.set(
        await (this.withPerson()
          ? this.actions.markComplete(item, completed)
          : this.actions.toggleComplete(item, completed)),
      );
      // A later tap has put its own write at the end. Its choice must stay in `wanted`, so only
      // the last write goes on to clear it.
      if (write !== this.writes) return;
      this.wanted.set(null);
      // The element has ticked itself. After a quick refusal the binding sees no change, so it must be reset here.
      (target as HTMLZuvCheckboxElement).checked = !!this.confirmed().completedAt;
    });
    // Callbacks of a promise run after the current code, so this is set before the comparison
    // above reads it.
    this.writes = write;
  }
}
