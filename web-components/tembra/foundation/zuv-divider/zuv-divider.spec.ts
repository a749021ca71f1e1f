import { expectAccessible, mount } from '../../testing';

test('a vertical line stands between its neighbours', async () => {
  const divider = await mount('<zuv-divider direction="vertical" bg="light"></zuv-divider>');
  expect(divider.classList.contains('zuv-vertical-divider')).toBe(true);
  await expectAccessible(divider);
});
