/*
 * Finds out which button a second tap would reach when a decision button is replaced or stops
 * being busy. No click is sent: the test asks the browser what lies at one fixed point, so it
 * needs real layout and styles. Right after the change no button may be there, and later the shown
 * one must be.
 */
import { ApplicationRef, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { mountKit } from '../testing/mount-kit';
import { DecisionButtonComponent } from './decision-button.component';
import { FooterButtonsComponent } from './footer-buttons.component';

@Component({
  imports: [DecisionButtonComponent, FooterButtonsComponent],
  host: { class: 'ion-page' },
  template: `
    <pla-footer-buttons>
      @if (isApproved()) {
        <pla-decision-button>Unapprove</pla-decision-button>
      } @else {
        <pla-decision-button [isSent]="isSent()">Approve</pla-decision-button>
      }
    </pla-footer-buttons>
  `,
})
class TimesheetPage {
  readonly isApproved = signal(false);
  readonly isSent = signal(false);
}

test.each<{ what: string; change: (page: TimesheetPage) => void; shown: string }>([
  {
    what: 'on "Approve" doesn’t reach "Unapprove", which has taken its place',
    change: page => page.isApproved.set(true),
    shown: 'Unapprove',
  },
  {
    what: 'that ends right after the button was busy doesn’t count twice',
    change: page => page.isSent.set(false),
    shown: 'Approve',
  },
])('a double tap $what', async ({ change, shown }) => {
  const page = await mountKit(TimesheetPage);
  // Measured once, before the change, because the second tap of a double tap lands on the same
  // spot whatever is there by then.
  const { x, y, width, height } = document.querySelector('zuv-button')!.getBoundingClientRect();
  const tapped = () => document.elementFromPoint(x + width / 2, y + height / 2)?.closest('zuv-button')?.textContent;
  page.isSent.set(true);
  TestBed.inject(ApplicationRef).tick();
  // Buttons that have just appeared ignore presses for a moment, so wait until this one can be
  // hit.
  await expect.poll(tapped).toContain('Approve');
  change(page);
  TestBed.inject(ApplicationRef).tick();
  expect(document.querySelector('zuv-button')!.textContent).toContain(shown);
  expect(tapped()).toBeUndefined();
  await expect.poll(tapped).toContain(shown);
});
