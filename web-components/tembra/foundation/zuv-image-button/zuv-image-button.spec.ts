/*
 * Checks that the host and its inner control act as one button or link, for pointer, keyboard,
 * scripts and screen readers.
 */
import { expectAccessible, inner, mount, recordEvents, userEvent } from '../../testing';

const PICTURE = '<img slot="image" alt="A beach" src="data:," />';

test('a button is pressed once by pointer, key and script, and never submits a form', async () => {
  const form = await mount(`<form><zuv-image-button>${PICTURE}Time off</zuv-image-button></form>`);
  const button = form.querySelector('zuv-image-button')!;
  const clicks = recordEvents(button, 'click');
  const submissions = recordEvents(form, 'submit');
  await userEvent.click(button);
  await userEvent.keyboard('{Enter}');
  // This click targets the host, not the inner button, and has to be redirected. A total of three
  // shows that it is neither lost nor counted twice.
  button.click();
  expect([clicks.length, submissions.length]).toEqual([3, 0]);
  await expectAccessible(form);
});

test('the label names it, the picture does not', async () => {
  const link = await mount(`<zuv-image-button href="#there">${PICTURE}Time off</zuv-image-button>`);
  const control = inner<HTMLAnchorElement>(link, 'a');
  expect(control.getAttribute('href')).toBe('#there');
  // The type setting belongs to the button form only; an anchor must not receive it.
  expect(control.hasAttribute('type')).toBe(false);
  expect(inner(link, 'slot[name=image]').closest('[aria-hidden=true]')).not.toBeNull();
});

test('a disabled link still works and logs a warning', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const link = await mount('<zuv-image-button href="#there" disabled>Time off</zuv-image-button>');
  // The link wins over disabled: the component warns, passing its host, and still renders an
  // anchor.
  expect(warn).toHaveBeenCalledWith('HTML Anchor element cannot be disabled.', link);
  expect(inner(link, 'a')).toBeTruthy();
  warn.mockRestore();
});
