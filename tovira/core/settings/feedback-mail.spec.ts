/*
 * Builds a mail URL from values containing #, &, % and line breaks, then takes it apart again to
 * check that they stayed inside the body.
 */
import { feedbackMailUrl } from './feedback-mail';

test('special characters in the name or the model neither cut off the mail’s text nor add a header', () => {
  const url = feedbackMailUrl('help@example.com', {
    model: 'Phone #5',
    type: 'wifi',
    version: '1.0.0',
    osVersion: '17',
    time: '2026-12-26T08:00:00.000+01:00',
    name: 'A&bcc=x@example.com 100%\r\nB',
  });
  const mail = new URL(url);
  // An unescaped & in the name would make bcc a second key here.
  expect([...mail.searchParams.keys()]).toEqual(['body']);
  const body = decodeURIComponent(url.split('?body=')[1]!);
  expect(body).toContain('Device Model: Phone #5');
  expect(body).toContain('User Name: A&bcc=x@example.com 100%\r\nB');
  expect(body.startsWith('\r\n\r\nDescription:\r\n\r\n\n        Device Model: ')).toBe(true);
});
