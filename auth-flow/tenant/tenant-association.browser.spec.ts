/*
 * Types into the rendered page in a real browser, with the design system's elements defined, to
 * check what the component spec can't: keyboard entry and what assistive technology is told.
 */
import { TestBed } from '@angular/core/testing';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { TenantAssociationComponent } from './tenant-association.component';
import { PlayedCompany, TMS } from './testing/played-company';

test('a typed access code is looked up with Enter, and a wrong one is told beside the field until the next try', async () => {
  const played = new PlayedCompany();
  await defineCustomElements();
  const fixture = TestBed.createComponent(TenantAssociationComponent);
  fixture.autoDetectChanges();
  // The locators search the document, so the fixture has to be attached to it.
  document.body.append(fixture.nativeElement);
  const field = page.getByRole('textbox', { name: 'pellora.CompanyAccessCodeLabel' });

  await userEvent.type(field, 'acme{Enter}');
  await expect.element(field).toHaveAccessibleDescription('mobile.accessCodeEntry.enterValidCode');
  await expect.element(field).toHaveAttribute('aria-invalid', 'true');
  // Four characters are refused without a request.
  played.server.verify();

  // Typing goes on after the text already there, so "acme" becomes "acme1".
  await userEvent.type(field, '1{Enter}');
  const { headers } = played.server.expectOne(TMS).request;
  expect(headers.get('Activation-Code')).toBe('acme1');
  // The request is still unanswered here: the message goes when the try begins, not when it
  // succeeds.
  await expect.element(field).toHaveAccessibleDescription('');
});
