/*
 * Puts entries through the component's form and follows each to its outcome: a message beside the
 * field, a lookup request, or a page opened by `assign`. Outside the shell every entry is treated
 * as an access code. Inside it a web address is first checked by `UrlUtilService`, then requested
 * by the shell, and opened only if that answers well. `show` has to come first in each test,
 * because the other helpers read the fixture it creates.
 */
import { TestBed, type ComponentFixture } from '@angular/core/testing';
import { TenantActions } from '@frame/contracts';
import { TenantAssociationComponent } from './tenant-association.component';
import { PlayedCompany, TMS, company } from './testing/played-company';

const ENTER_VALID_URL = 'mobile.accessCodeEntry.enterValidCodeUrl';
const NO_ANSWER = 'mobile.accessCodeEntry.tmsLumenoTimeout';

let played: PlayedCompany;
let fixture: ComponentFixture<TenantAssociationComponent>;

function show(options?: { inShell: boolean }): void {
  played = new PlayedCompany(options);
  fixture = TestBed.createComponent(TenantAssociationComponent);
  fixture.autoDetectChanges();
}

const field = () => fixture.nativeElement.querySelector('zuv-input') as HTMLZuvInputElement;

/**
 * Imitates the element's own event: the field takes its value from the event's target, so the
 * value must be set before the dispatch. Waiting for stability lets the message render, but not
 * necessarily a shell answer, for which tests use `waitFor`.
 */
async function enter(text: string): Promise<void> {
  field().value = text;
  field().dispatchEvent(new Event('zuvChange'));
  fixture.nativeElement.querySelector('form').dispatchEvent(new Event('submit'));
  await fixture.whenStable();
}

/**
 * Takes the first message in the document. `AccessCodeFieldComponent` puts an error before its
 * hidden, empty message, so without an error the empty one is read and the result is ''.
 */
const message = () => fixture.nativeElement.querySelector('zuv-assistive-message')?.textContent ?? '';

test('a short code is refused at once, an unknown one by the server, and the next try works', async () => {
  show();
  await enter('abcd');
  expect(message()).toBe('mobile.accessCodeEntry.enterValidCode');
  played.server.verify();

  // Outside the shell an address is an access code like any other.
  await enter('https://acme.velquist.example');
  expect(message()).toBe('');
  played.server.expectOne(TMS).flush(null, { status: 404, statusText: 'Not Found' });
  await fixture.whenStable();
  expect(message()).toBe('mobile.accessCodeEntry.enterValidCode');

  await enter('acme1');
  expect(message()).toBe('');
  played.server.expectOne(TMS).flush(company('acme1'));
  await played.seen(TenantActions.LoadTenantSuccess);
});

// The path goes in before the query, and a final slash is not doubled: "/app/" gives
// "/app/mobileapp/authdone". The last row passes with an empty tenantId because
// `separateUrlAndTenantId` reports none for hosts of the main product; elsewhere an empty one is
// refused.
test.each([
  ['https://acme.velquist.example', 'https://acme.velquist.example/mobileapp/authdone'],
  ['https://acme.velquist.example/app/', 'https://acme.velquist.example/app/mobileapp/authdone'],
  [' http://ACME.velquist.example:8100 '.trim(), 'http://acme.velquist.example:8100/mobileapp/authdone'],
  ['https://acme.velquist.example/?tenantId=7', 'https://acme.velquist.example/mobileapp/authdone?tenantId=7'],
  ['https://acme.tovira.example/?tenantId=', 'https://acme.tovira.example/mobileapp/authdone?tenantId='],
])('inside the shell %s opens %s', async (entry, opened) => {
  show({ inShell: true });
  await enter(entry);
  await vi.waitFor(() => expect(played.assign).toHaveBeenCalledWith(opened));
  expect(played.shell.requests('httpRequest')).toEqual([{ url: new URL(entry).href, method: 'GET' }]);
});

// An accepted host must end in a listed suffix, dot included, and have something before it, which
// rules out "velquist.example" and ".velquist.example". In the rows with "evil.example" the
// accepted name is only a subdomain, user name, path, query or fragment, or follows a backslash.
// The last row fails on its empty tenantId, whatever the letter case.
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
  show({ inShell: true });
  await enter(entry);
  // The refusal has to be seen before the absence of requests means anything.
  await played.seen(TenantActions.LoadTenantFail);
  await fixture.whenStable();
  expect(message()).toBe(ENTER_VALID_URL);
  expect(played.shell.requests('httpRequest')).toEqual([]);
  expect(played.assign).not.toHaveBeenCalled();
});

test('a company address that does not answer is told apart, and can be tried again', async () => {
  show({ inShell: true });
  // A redirect counts as no answer, with a message other than the one for an address of the wrong
  // form.
  played.shell.responseCode = 302;
  await enter('https://acme.velquist.example');
  await vi.waitFor(() => expect(message()).toBe(NO_ANSWER));
  played.shell.responseCode = 200;
  await enter('https://acme.velquist.example');
  await vi.waitFor(() => expect(played.assign).toHaveBeenCalled());
});

test('a scanned code is looked up at once, one that is too long changes nothing', async () => {
  show({ inShell: true });
  // One character over the longest accepted text of 50 would already do; the field keeps its old,
  // empty value.
  fixture.componentInstance.qrScanSuccess({ text: 'x'.repeat(51) });
  expect(field().value).toBe('');
  fixture.componentInstance.qrScanSuccess({ text: 'acme1' });
  expect(field().value).toBe('acme1');
  played.server.expectOne(TMS);
});

test('two quick taps open one explanation, a later one the next', async () => {
  show();
  const { componentInstance } = fixture;
  // Both calls start before either has finished, so the second meets an opening under way. Once
  // both have settled, the next call opens a new one.
  await Promise.all([componentInstance.showExplanationModal(), componentInstance.showExplanationModal()]);
  expect(played.presentModal).toHaveBeenCalledTimes(1);
  await componentInstance.showExplanationModal();
  expect(played.presentModal).toHaveBeenCalledTimes(2);
});
