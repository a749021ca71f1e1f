/*
 * Parses or searches the page that `framePage` returns, to check that values arrive intact and
 * that the engine's address decides whether there is a page at all.
 */
import { framePage } from './frame-page';

test('a questionnaire reaches the form engine unchanged, and can’t add markup to the page', () => {
  const tricky = `O'Neil "$&" </script><script>alert(1)</script>\n\u2028 {FORM_PATH} \\`;
  const questionnaire = { baseUrl: `https://engine.example/a"b'c`, formPath: tricky, prefillData: { name: tricky } };
  const { scripts } = new DOMParser().parseFromString(framePage(questionnaire, 'ios', ['engine.example']), 'text/html');
  // Four scripts in the head, the inline settings and the frame's own script. A seventh would mean
  // that the text had ended the settings early.
  expect(scripts).toHaveLength(6);
  expect(scripts[0].getAttribute('src')).toBe(`${questionnaire.baseUrl}/public/dom.js`);
  // Runs the inline settings, the fifth script, to read the values as the frame would.
  const read = new Function(
    `${scripts[4].text}; return [formEngineBaseUrl, formEngineFormPath, formEnginePrefillData]`,
  );
  expect(read()).toEqual(Object.values(questionnaire));
});

test.each([
  ['https://engine.example/forms', true],
  ['http://localhost:8100/engine', true],
  ['http://engine.example/forms', false],
  ['https://foreign.example/forms', false],
  ['data:text/javascript,alert(1)//', false],
])('the form engine at %s may run its scripts: %s', (baseUrl, isTrusted) => {
  // Hosts are compared without their port, so `localhost` also covers `localhost:8100`.
  const page = () => framePage({ baseUrl, formPath: 'a' }, 'browser', ['engine.example', 'localhost']);
  if (isTrusted) expect(page()).toContain(`${baseUrl}/public/client.js`);
  else expect(page).toThrow('The form engine');
});
