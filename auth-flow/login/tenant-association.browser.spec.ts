/*
 * Tests the company entry in a real browser, from typing or scanning to the request, the message
 * or the page that is opened. Each test calls show for a new TenantTestApp and component, then
 * acts through the field and buttons as a user would. Messages are read from the field's
 * accessible description, which also proves that they are tied to the field.
 */
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import { TenantActions } from '@frame/contracts';
import { TenantTestApp, TMS, company } from '@session/tenant/testing/tenant-test-app';
import { defineCustomElements } from 'tembra/loader';
import { page, userEvent } from 'vitest/browser';
import { TenantAssociationComponent } from './tenant-association.component';

const ENTER_VALID_CODE = 'mobile.accessCodeEntry.enterValidCode';
const ENTER_VALID_URL = 'mobile.accessCodeEntry.enterValidCodeUrl';
const NO_ANSWER = 'mobile.accessCodeEntry.tmsLumenoTimeout';

/**
 * Locators search anew at each use, so they can be defined before the component exists.
 */
const field = page.getByRole('textbox');
const submitButton = page.getByRole('button', { name: 'pellora.Continue' });
/**
 * Retries until exactly one lookup request is waiting, because it may be sent some time after the
 * key press.
 */
const answer = () => vi.waitFor(() => app.server.expectOne(TMS));

let app: TenantTestApp;
let fixture: ComponentFixture<TenantAssociationComponent>;

/**
 * The custom elements are defined before the component is created. With automatic change
 * detection, store changes reach the page without further calls.
 */
async function show(options?: { inShell: boolean }): Promise<void> {
  await defineCustomElements();
  app = new TenantTestApp(options);
  fixture = TestBed.createComponent(TenantAssociationComponent);
  fixture.autoDetectChanges();
  document.body.append(fixture.nativeElement);
  await expect.element(field).toBeVisible();
}

async function enter(text: string): Promise<void> {
  await field.fill(text);
  // The button is disabled while the last entry is being looked up.
  await expect.element(submitButton).toBeEnabled();
  // Submits with the keyboard; filling the field has left the focus in it.
  await userEvent.keyboard('{Enter}');
}

test('a short code is refused at once, an unknown one by the server, and the next try works', async () => {
  await show();
  await enter('abcd');
  await expect.element(field).toHaveAccessibleDescription(ENTER_VALID_CODE);
  // Four characters are below the minimum of five, so no request may have been sent.
  app.server.verify();

  // Outside the shell, web addresses are treated like access codes.
  await enter('https://acme.velquist.example');
  // The earlier message must be gone while the new lookup is still waiting for its answer.
  await expect.element(field).toHaveAccessibleDescription('');
  // An unknown company gives the message about the code, not the one about a missing answer.
  (await answer()).flush(null, { status: 404, statusText: 'Not Found' });
  await expect.element(field).toHaveAccessibleDescription(ENTER_VALID_CODE);

  // Exactly five characters, the shortest code that is looked up.
  await enter('acme1');
  (await answer()).flush(company('acme1'));
  await app.seen(TenantActions.LoadTenantSuccess);
});

// The sign-on path is added to the entry's own path without doubling the slash: '/app/' becomes
// '/app/mobileapp/authdone'. Port and query stay, and the host comes out in lower case.
test.each([
  ['https://acme.velquist.example', 'https://acme.velquist.example/mobileapp/authdone'],
  ['https://acme.velquist.example/app/', 'https://acme.velquist.example/app/mobileapp/authdone'],
  ['http://ACME.velquist.example:8100', 'http://acme.velquist.example:8100/mobileapp/authdone'],
  ['https://acme.velquist.example/?tenantId=7', 'https://acme.velquist.example/mobileapp/authdone?tenantId=7'],
  ['https://acme.tovira.example/?tenantId=', 'https://acme.tovira.example/mobileapp/authdone?tenantId='],
])('inside the shell %s opens %s', async (entry, opened) => {
  await show({ inShell: true });
  await enter(entry);
  await vi.waitFor(() => expect(app.assign).toHaveBeenCalledWith(opened));
  // The check goes to the address as entered, before the sign-on path is added. URL normalises the
  // expected value, for example by a slash after a bare host.
  expect(app.shell.requests('httpRequest')).toEqual([{ url: new URL(entry).href, method: 'GET' }]);
});

// Every entry starts with "http" and so takes the path for web addresses. In most rows the company
// domain is absent, lacks a subdomain, or stands outside the end of the host, such as in the path,
// the query or the part before the @. The last row has a fitting host and is refused for its
// query.
test.each([
  'https://',
  'https://velquist.example',
  'https://.velquist.example',
  'https://acme.velquist.example.evil.example',
  'https://acme.velquist.example:x@evil.example/',
  'https://acme.velquist.example@evil.example',
  'https://evil.example\\.velquist.example/',
  'https://evil.example/.velquist.example',
  'https://evil.example?.velquist.example',
  'https://evil.example#.velquist.example',
  'https://acme.velquist.example/?TenantID=&a=1',
])('inside the shell %s is refused without a request', async entry => {
  await show({ inShell: true });
  await enter(entry);
  // Waiting for the failure first gives the two negative checks below their meaning: by then the
  // entry has been dealt with.
  await app.seen(TenantActions.LoadTenantFail);
  await expect.element(field).toHaveAccessibleDescription(ENTER_VALID_URL);
  expect(app.shell.requests('httpRequest')).toEqual([]);
  expect(app.assign).not.toHaveBeenCalled();
});

test('a known company address that doesn’t answer has its own message, and can be tried again', async () => {
  await show({ inShell: true });
  // A known address fills the field but isn't submitted, so the test presses the button itself.
  app.dispatch(TenantActions.CompanyAddressKnown({ vanityUrl: 'https://acme.velquist.example' }));
  await expect.element(field).toHaveValue('https://acme.velquist.example');
  // Any code other than 200 counts as no proper answer, even a redirect.
  app.shell.responseCode = 302;
  await submitButton.click();
  await expect.element(field).toHaveAccessibleDescription(NO_ANSWER);
  app.shell.responseCode = 200;
  await submitButton.click();
  await vi.waitFor(() => expect(app.assign).toHaveBeenCalled());
});

test('a scanned code is looked up at once, or ignored if it is too long or the user cancels', async () => {
  await show({ inShell: true });
  const scan = page.getByRole('button', { name: 'mobile.accessCodeEntry.scanQrCode' });
  // One character more than the 50 that are accepted from a scan.
  app.scannedText = 'x'.repeat(51);
  await scan.click();
  await vi.waitFor(() => expect(app.logger.lines('error')).toEqual(['QR Code Error.']));
  await expect.element(field).toHaveValue('');
  // The user cancels.
  await field.fill('acme');
  app.scannedText = '';
  await scan.click();
  // 'acme' is too short to submit, so the empty description below also shows that cancelling
  // didn't trigger a lookup.
  await expect.element(field).toHaveValue('acme');
  await expect.element(field).toHaveAccessibleDescription('');
  app.scannedText = 'acme1';
  await scan.click();
  await expect.element(field).toHaveValue('acme1');
  // Nobody pressed the button, so this request can only come from the scan.
  await answer();
});

test('two quick taps open only one explanation', async () => {
  await show();
  const { componentInstance } = fixture;
  // Both calls start before the first has finished loading, so the second finds the guard closed.
  await Promise.all([componentInstance.showExplanationModal(), componentInstance.showExplanationModal()]);
  expect(app.presentModal).toHaveBeenCalledTimes(1);
  // The guard opens again once the first explanation has been shown.
  await componentInstance.showExplanationModal();
  expect(app.presentModal).toHaveBeenCalledTimes(2);
});
