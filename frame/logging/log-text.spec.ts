/*
 * Passes contexts, errors and elements with secrets or personal input to `prepareContextForLog`
 * and checks what is left in the JSON. A search of the raw text shows that a value is gone at
 * every depth. Parsing it back shows that the harmless fields are still there.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { CombinedGraphQLErrors, ServerError } from '@apollo/client/errors';
import { ChangedMeanwhileError } from '@frame/http/not-sent';
import { prepareContextForLog } from './log-text';

/**
 * The `!` holds only while `value` is neither null nor undefined, because those give no text at
 * all.
 */
const written = (value: unknown) => JSON.parse(prepareContextForLog(value)!);

test('secrets are masked at every depth, whatever the case of their names', () => {
  const text = prepareContextForLog({
    user: { Password: 'pw-1', userName: 'ann', id: 7 },
    list: [{ refreshToken: { value: 'rt-1' } }, 'Bearer eyJhbGciOi.eyJzdWIiOi.c2lnbmF0dXJl'],
    apiKey: 'key-1',
    xsrf: 'xs-1',
    // What the shell library returns for a message that it couldn't send.
    data: JSON.stringify({ action: 'setUserData', data: { key: 'a.tokens', value: btoa('{"accessToken":"at-1+/"}') } }),
    accessToken: null,
  });
  expect(text).not.toMatch(/pw-1|ann|rt-1|eyJ|key-1|xs-1|F0LTErLyJ9/);
  // A secret that is null stays null, so the log still tells a missing token from a masked one.
  expect(JSON.parse(text!)).toMatchObject({ user: { id: 7 }, accessToken: null });
});

test('after a failed request, the log has neither what was searched for nor the server’s response', () => {
  const error = { status: 'FAILED', employees: [{ name: 'Ann Marchetti' }] };
  // The response body is masked by its field name, but the address by a pattern: it ends in
  // `?query=***&page=***`.
  const text = prepareContextForLog({
    error: new HttpErrorResponse({ status: 500, url: 'https://gateway/api/people?query=Marchetti&page=1', error }),
  });
  expect(text).not.toContain('Marchetti');
  expect(JSON.parse(text!).error).toMatchObject({
    status: 500,
    error: '***',
  });
});

test('what a GraphQL server refuses isn’t in the log, even if it quotes it', () => {
  const errors = [{ message: 'Too long: "I am ill"', extensions: { value: 'I am ill' } }];
  const response = new Response(null, { status: 400 });
  for (const error of [
    new CombinedGraphQLErrors({ errors }),
    new ServerError('Refused', { response, bodyText: JSON.stringify({ errors }) }),
  ]) {
    expect(prepareContextForLog({ error })).not.toContain('ill');
    expect(written(error).name).toBe(error.name);
  }
});

test('what a message quotes isn’t in the log', () => {
  expect(prepareContextForLog({ error: new ChangedMeanwhileError('I am ill') })).not.toContain('ill');
});

test('long texts are shortened', () => {
  // The 800,000 characters are cut to 2000 plus a note of the full length. Of a byte array, only
  // the size is written.
  const { file, bytes } = written({ file: 'JVBERi0x'.repeat(100_000), bytes: new Uint8Array(5000) });
  expect(file.length).toBeLessThan(3000);
  expect(bytes).toBe('[5000 bytes]');
});

test('the user’s input in an element is left out', () => {
  const form = document.createElement('form');
  form.innerHTML =
    '<zuv-input value="4000-1234" data-date-value="1980-01-02"></zuv-input>' +
    '<zuv-select aria-label="Divorced"></zuv-select><textarea>I am ill</textarea><p aria-label="Note">Hello</p>';
  const { outerHTML, textContent } = written(form);
  expect(outerHTML + textContent).not.toMatch(/4000|1980|Divorced|ill/);
  expect(outerHTML).toContain('<p aria-label="Note">Hello</p>');
});

test('errors are logged with their message, and circular structures don’t fail', () => {
  const cause = Object.assign(new Error('No answer'), { status: 504 });
  const record: Record<string, unknown> = { cause };
  record['self'] = record;
  // `self` points to an object on the path down to it, which is what counts as circular. The
  // error's `message` isn't enumerable and has to be copied separately.
  expect(written(record)).toMatchObject({ cause: { message: 'No answer', status: 504 }, self: '[circular]' });
  expect(prepareContextForLog(undefined)).toBeUndefined();
});
