/*
 * Sets `isRequired` on a mounted label and checks its text, its ARIA attribute and the single
 * report this causes.
 */
import { mount, recordEvents, settled } from '../../../testing';

test.each([
  ['', 'Name *', true],
  ['no-asterisk', 'Name', false],
])('a required label %s reads "%s"', async (attribute, text, isMarked) => {
  const label = await mount<HTMLZuvLabelElement>(`<zuv-label ${attribute}>Name</zuv-label>`);
  const reports = recordEvents(label, 'zuvStyle');
  label.isRequired = true;
  await settled();
  expect(label.textContent).toBe(text);
  // The attribute follows `isRequired` alone, so it stays "true" where `noAsterisk` hides the
  // mark.
  expect(label.getAttribute('aria-required')).toBe('true');
  expect(reports.map(({ detail }) => detail)).toEqual([{ label: true, 'zuv-label-required': isMarked }]);
});
