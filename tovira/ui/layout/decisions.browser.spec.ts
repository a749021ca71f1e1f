/*
 * Tests the pause after a press with real focus, key events and hit testing. A key press reaches
 * the button, the page records the decision and turns busy, and the test then plays the server's
 * answer by setting the signals. `tick` renders them at once, but the directive's
 * `MutationObserver` runs only in a microtask, so the checks must wait for that before they look
 * at the pause.
 */
import { ApplicationRef, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ZuvButton } from '@bindings/generated/elements';
import { StatusComponent } from '../display/status.component';
import { mountKit } from '../testing/mount-kit';
import { DecisionButtonComponent } from './decision-button.component';
import { DecisionsDirective } from './decisions.directive';
import { FooterButtonsComponent } from './footer-buttons.component';
import { keepFocus } from './keep-focus';

@Component({
  imports: [DecisionButtonComponent, FooterButtonsComponent, StatusComponent],
  host: { class: 'ion-page' },
  template: `
    <h1 data-page-title>Timesheet</h1>
    <pla-status>Approved</pla-status>
    <pla-footer-buttons>
      @if (decision() === 'Approve') {
        <pla-decision-button [disabled]="isSent()" [isSent]="isSent()" (decide)="send()">Approve</pla-decision-button>
      } @else if (decision()) {
        <pla-decision-button (decide)="send()">Unapprove</pla-decision-button>
      }
    </pla-footer-buttons>
  `,
})
class TimesheetPage {
  readonly decision = signal('Approve');
  readonly isSent = signal(false);
  /**
   * Every press that gets through adds an entry, so a second one would show up here.
   */
  readonly sent: string[] = [];

  protected send(): void {
    this.sent.push(this.decision());
    this.isSent.set(true);
  }
}

@Component({
  imports: [DecisionsDirective, ZuvButton],
  template: `
    <div plaDecisions>
      @if (needsHelp()) {
        <p>What do you need?</p>
      }
      <zuv-button>Next</zuv-button>
    </div>
  `,
})
class QuestionsPage {
  readonly needsHelp = signal(false);
}

const button = () => document.querySelector('zuv-button');
/** The button, unless it ignores taps. */
const tapped = () => {
  const { x, y, width, height } = button()!.getBoundingClientRect();
  // An element with `pointer-events: none` is skipped, so during the pause this finds what lies
  // behind the button, and `closest` gives null.
  return document.elementFromPoint(x + width / 2, y + height / 2)?.closest('zuv-button');
};
const pressKey = () => {
  const { activeElement } = document;
  // The focus may be on an element inside the button's shadow root. The event starts there and is
  // `composed`, so that it leaves the shadow root and passes the directive's listener on the
  // group.
  const target = activeElement?.shadowRoot?.activeElement ?? activeElement;
  const options = { key: 'Enter', keyCode: 13, bubbles: true, composed: true, cancelable: true };
  target!.dispatchEvent(new KeyboardEvent('keydown', options));
};

test('a question that appears long after a press can be answered at once', async () => {
  const page = await mountKit(QuestionsPage);
  await expect.poll(tapped).toBeTruthy();
  button()!.focus();
  pressKey();
  expect(tapped()).toBeNull();
  // The end of the pause also ends the press, because no button is busy. Otherwise the next change
  // in the group would count as its answer and start another pause.
  await expect.poll(tapped).toBeTruthy();

  // The new paragraph wakes the observer, but the button is still called "Next", so no pause
  // starts.
  page.needsHelp.set(true);
  TestBed.inject(ApplicationRef).tick();
  // Until the observers have been called.
  await Promise.resolve();
  expect(tapped()).toBeTruthy();
});

test.each([
  ['another decision is possible', 'Unapprove', 'Unapprove'],
  ['the same is possible, as after a refusal', 'Approve', 'Approve'],
  ['there is nothing left to decide', '', 'Approved'],
])('if after the answer %s, a second tap or key does nothing, and the focus is not lost', async (_, next, focused) => {
  const page = await mountKit(TimesheetPage);
  keepFocus(document);
  await expect.poll(tapped).toBeTruthy();
  button()!.focus();
  pressKey();
  await expect.poll(() => button()!.getAttribute('aria-busy')).toBe('true');

  page.decision.set(next);
  page.isSent.set(false);
  TestBed.inject(ApplicationRef).tick();
  // Until the observers have been called.
  await Promise.resolve();
  // Sent within the pause that the answer has started, so the directive must stop the key before
  // the button gets it.
  pressKey();
  // With nothing left to decide there is no button to measure, and `tapped` would throw.
  if (next) expect(tapped()).toBeNull();
  expect(page.sent).toEqual(['Approve']);

  await expect.poll(() => document.activeElement?.textContent.trim()).toBe(focused);
  // The text alone can't tell the button from the group around it. When "Approve" becomes
  // "Unapprove", the group has the focus; when the name stays the same, the button has it.
  expect(document.activeElement?.localName === 'zuv-button').toBe(next === 'Approve');
  if (next) await expect.poll(tapped).toBeTruthy();
});
