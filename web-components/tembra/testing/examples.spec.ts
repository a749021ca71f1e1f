import examples from '../../dist/examples.json';
import { expectAccessible, mount } from '.';

test.each(examples)('the examples of $element are accessible', async ({ markup }) => {
  const place = await mount(`<div>${markup}</div>`);
  await expectAccessible(place);
});
