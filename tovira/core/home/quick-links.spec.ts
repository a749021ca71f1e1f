/*
 * Checks how `arrange` joins the available links with the user's choices: a choice without a link,
 * such as 'gone', drops out.
 */
import { arrange } from './quick-links.service';

test('the user’s order and choices are kept, and new links come last, switched on', () => {
  const links = ['pay', 'time', 'inbox'].map(id => ({ id }));
  const choices = [
    { id: 'inbox', enabled: true },
    { id: 'gone', enabled: true },
    { id: 'pay', enabled: false },
  ];
  expect(arrange(links, choices)).toEqual([
    { id: 'inbox', enabled: true },
    { id: 'pay', enabled: false },
    { id: 'time', enabled: true },
  ]);
});
