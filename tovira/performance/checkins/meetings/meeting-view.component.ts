/*
 * Renders a meeting from its inputs and reports clicks through two outputs; it requests and
 * changes nothing itself. The lock inputs choose the header: a locked meeting gets a refresh
 * button and a warning, any other the menu button, plus a notice if it was locked before. For an
 * erased meeting, a general title and a removal message replace title and topics. The parent has
 * to keep the inputs current, since no state is held here.
 */
import { Component, inject, input, output } from '@angular/core';
import { ZuvBanner, ZuvProgressCircular } from '@bindings/generated/elements';
import { PlaDatePipe, PlaSharedModule } from '@tovira/ui';
import type { Checkin } from '../checkins-api';
import { PerformanceIsComplianceErasedPipe } from './compliance-erased.pipe';

/** Shows one meeting, read-only. */
@Component({
  selector: 'pla-performance-checkin-meeting-view',
  imports: [PerformanceIsComplianceErasedPipe, PlaSharedModule, ZuvBanner, ZuvProgressCircular],
  template: `
    @let name = participantFirstName();
    @let date = formatDate(meeting().schedule?.startAt);
    @let isErased = meeting() | performanceIsComplianceErased;
    <article class="pla-surface pla-padded">
      <div class="top">
        <div>
          <h2>{{ (!isErased && meeting().title) || ('mobile.perf.checkins.oneOnOneMeetingTitle' | translate) }}</h2>
          <p class="quiet">{{ date }}</p>
        </div>
        @if (isMeetingLocked()) {
          <zuv-button
            emphasis="mid"
            noMinWidth
            [disabled]="refreshInProgress()"
            (zuvMenuTrigger)="onRefreshButtonClicked()">
            {{ 'mobile.common.refreshSync' | translate }}
          </zuv-button>
        } @else {
          <zuv-button
            emphasis="low"
            iconOnly
            [attr.aria-busy]="isBusy()"
            [attr.aria-label]="'mobile.perf.checkins.actions.open' | translate: { date }"
            (zuvMenuTrigger)="onMenuButtonClicked()">
            @if (isBusy()) {
              <zuv-progress-circular slot="icon-only" indeterminate size="small" aria-hidden="true" />
            } @else {
              <zuv-icon slot="icon-only" name="menu-overflow" />
            }
          </zuv-button>
        }
      </div>
      @if (isMeetingLocked()) {
        <zuv-banner type="warning" icon="lock">
          <p>{{ 'mobile.perf.checkins.edit.locked1' | translate: { name } }}</p>
          <p>{{ 'mobile.perf.checkins.edit.locked2' | translate: { name } }}</p>
        </zuv-banner>
      } @else if (isMeetingPreviouslyLocked()) {
        <zuv-banner type="info">
          <p>{{ 'mobile.perf.checkins.edit.unlocked1' | translate: { name } }}</p>
          <p>{{ 'mobile.perf.checkins.edit.unlocked2' | translate }}</p>
        </zuv-banner>
      }
      @if (isErased) {
        <p class="quiet topic">{{ 'mobile.perf.compliance.contentRemoved' | translate }}</p>
      } @else {
        @for (topic of meeting().topics; track $index) {
          <div class="topic">
            @if (topic.title) {
              <h3>{{ topic.title }}</h3>
            }
            <p class="notes">{{ topic.notes }}</p>
          </div>
        } @empty {
          <p class="quiet topic">{{ 'mobile.perf.checkins.noTopics' | translate }}</p>
        }
      }
      @if (!participantHasPermissions()) {
        <p class="quiet topic">{{ 'mobile.perf.checkins.participantHasNoAccess' | translate: { name } }}</p>
      }
    </article>
  `,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
    }

    .top {
      display: flex;
      align-items: start;
      justify-content: space-between;
      gap: var(--zuv_ref_spacing_08);
    }

    zuv-button {
      flex: none;
    }

    h2,
    h3,
    p {
      margin: 0;
      line-height: 1.45;
    }

    h2 {
      font-size: 1.125rem;
      font-weight: 600;
    }

    h3 {
      font-size: 1rem;
      font-weight: 600;
    }

    .topic,
    zuv-banner {
      display: block;
      margin-top: 12px;
    }

    .notes {
      white-space: pre-wrap;
    }

    .quiet {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
  `,
})
export class CheckinMeetingViewComponent {
  private readonly dates = inject(PlaDatePipe);

  readonly meeting = input.required<Checkin>();
  readonly isMeetingLocked = input(false);
  /**
   * Has no effect while `isMeetingLocked` is true, because the template tests that first.
   */
  readonly isMeetingPreviouslyLocked = input(false);
  /**
   * Matters only for a locked meeting, as no other state has the refresh button that it disables.
   */
  readonly refreshInProgress = input(false);
  /** An action that was chosen in the meeting's menu is running. */
  readonly isBusy = input(false);
  /**
   * True by default, so the notice about missing access appears only if the parent passes false.
   */
  readonly participantHasPermissions = input(true);
  readonly participantFirstName = input('');
  /**
   * Carries no payload: the parent knows which meeting it has bound to this view.
   */
  readonly menuClick = output();
  readonly refresh = output();

  formatDate(time: string | undefined): string {
    return this.dates.transform(time, 'longDate');
  }

  /**
   * A busy button isn't disabled, just marked with `aria-busy` and a spinner, so clicks still
   * arrive. Without this check, a second action could be started on a meeting whose first one is
   * running.
   */
  protected onMenuButtonClicked(): void {
    if (!this.isBusy()) this.menuClick.emit();
  }

  /**
   * Needs no check of its own, since the template disables the button during a refresh.
   */
  protected onRefreshButtonClicked(): void {
    this.refresh.emit();
  }
}
