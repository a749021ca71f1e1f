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
        <pla-decision-button>Approve</pla-decision-button>
      }
    </pla-footer-buttons>
  `,
})
class TimesheetPage {
  readonly isApproved = signal(false);
}

test('a double tap on "Approve" doesn’t reach "Unapprove", which has taken its place', async () => {
  const page = await mountKit(TimesheetPage);
  const { x, y, width, height } = document.querySelector('zuv-button')!.getBoundingClientRect();
  const tapped = () => document.elementFromPoint(x + width / 2, y + height / 2)?.closest('zuv-button')?.textContent;
  await expect.poll(tapped).toContain('Approve');
  page.isApproved.set(true);
  TestBed.inject(ApplicationRef).tick();
  expect(document.querySelector('zuv-button')!.textContent).toContain('Unapprove');
  expect(tapped()).toBeUndefined();
  await expect.poll(tapped).toContain('Unapprove');
});
