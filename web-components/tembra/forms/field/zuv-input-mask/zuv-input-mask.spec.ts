/*
 * Types, pastes and writes text into a `zuv-input` inside a `zuv-input-mask`, then compares the
 * shown text, the reported `zuvChange` values and the typed result. The tests get their fields
 * from `setup`, which returns once the mask is attached. Many cases end with a Tab, because
 * decimals are padded and the percent sign appears only after the field has lost the focus.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

async function setup(type: string, attributes = '') {
  const place = await mount(
    `<div><zuv-input-mask mask-type="${type}" ${attributes}><zuv-input aria-label="Field"></zuv-input></zuv-input-mask><input id="next"></div>`,
  );
  const mask = inner<HTMLZuvInputMaskElement>(place, 'zuv-input-mask');
  // Resolves once the mask component is ready. Keys typed earlier would reach an input that
  // nothing formats.
  await mask.getMaskElement();
  await settled();
  // Recording starts after the set-up has settled, so `reported` holds just what the test itself
  // causes.
  const changes = recordEvents<{ value: string }>(place, 'zuvChange');
  const field = inner<HTMLZuvInputElement>(mask, 'zuv-input');
  return {
    mask,
    field,
    input: inner<HTMLInputElement>(mask, 'input'),
    reported: () => changes.map(({ detail }) => detail.value),
  };
}

// In the phone row the "x" is refused and the pattern is full after ten digits, so the final 9 is
// dropped. A 16th card digit moves the text from the first pattern to the second. A sign counts
// wherever it is typed: "12-" is negative, and the "+" in "-12+" takes the minus away. An emptied
// percentage gives null, not 0.
test.each([
  ['phone', '555x01422339', '(555) 014-2233', '5550142233'],
  ['social-security', '123456789', '123-45-6789', '123456789'],
  ['credit-card', '123456789012345', '1234 567890 12345', '123456789012345'],
  ['credit-card', '1234567890123456', '1234 5678 9012 3456', '1234567890123456'],
  ['currency', '1234.5', '$1,234.50', 1234.5],
  ['currency', '-12', '-$12.00', -12],
  ['currency', '12-', '-$12.00', -12],
  ['currency', '-12+', '$12.00', 12],
  ['percentage', '12.5', '12.50%', 12.5],
  ['percentage', '1{Backspace}', '', null],
])('a %s typed as %s reads %s', async (type, keys, masked, typed) => {
  const { mask, input, reported } = await setup(type);
  await userEvent.type(input, `${keys}{Tab}`);
  expect([input.value, reported().at(-1)]).toEqual([masked, masked]);
  expect(await mask.getMaskedValues()).toMatchObject({ masked, typed });
});

test.each([
  ['currency', '$12'],
  ['percentage', '12%'],
  ['custom-number', '12'],
])('a %s without decimals keeps 12 of 12.5', async (type, masked) => {
  const { mask, field, input } = await setup(type, 'to-fixed="0"');
  await userEvent.type(input, '12.5{Tab}');
  // The mask accepts "12." but refuses the 5 behind the point, so the result is cut off and not
  // rounded.
  expect([input.value, (await mask.getMaskedValues()).typed]).toEqual([masked, 12]);
  field.value = '1234.5';
  await settled();
  expect((await mask.getMaskedValues()).typed).toBe(1234);
});

test('pasted text replaces the selection, and is only reported once it is formatted', async () => {
  const { input, reported } = await setup('phone');
  await userEvent.fill(input, '555.014.2233');
  await userEvent.fill(input, '2125550199');
  expect(reported()).toEqual(['(555) 014-2233', '(212) 555-0199']);
});

test('an amount that the page writes is formatted, and keeps its sign while the user is in another field', async () => {
  const { field, reported } = await setup('currency');
  // The caret of this empty input is at 0, which would drop the minus if the mask looked at the
  // focused element instead of its own input.
  document.getElementById('next')!.focus();
  field.value = '-1234.5';
  // Nothing is awaited here: the text must be formatted and reported within the assignment.
  expect(reported()).toEqual(['-$1,234.50']);
});

test('typing replaces an amount that Tab has selected', async () => {
  const { field, input } = await setup('currency');
  field.value = '-1234.5';
  // Tab selects the whole amount, minus included. The 25 replaces it only if the mask leaves that
  // selection alone on focus.
  await userEvent.keyboard('{Tab}25{Tab}');
  expect(input.value).toBe('$25.00');
});

test('without persistMaskOnFocus the digits are bare while the field has the focus', async () => {
  const { input } = await setup('phone', 'persist-mask-on-focus="false"');
  await userEvent.type(input, '5550142233');
  expect(input.value).toBe('5550142233');
  await userEvent.tab();
  expect(input.value).toBe('(555) 014-2233');
});
