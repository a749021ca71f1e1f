import { framePage } from './frame-page';

test('a questionnaire reaches the form engine unchanged, and can’t add markup to the page', () => {
  const tricky = `O'Neil "$&" </script><script>alert(1)</script>\n\u2028 {FORM_PATH} \\`;
  const questionnaire = { baseUrl: `https://engine.example/a"b'c`, formPath: tricky, prefillData: { name: tricky } };
  const { scripts } = new DOMParser().parseFromString(framePage(questionnaire, 'ios'), 'text/html');
  expect(scripts).toHaveLength(6);
  expect(scripts[0].getAttribute('src')).toBe(`${questionnaire.baseUrl}/public/dom.js`);
  const read = new Function(
    `${scripts[4].text}; return [formEngineBaseUrl, formEngineFormPath, formEnginePrefillData]`,
  );
  expect(read()).toEqual(Object.values(questionnaire));
});

test('scripts come from web addresses only', () => {
  expect(() => framePage({ baseUrl: 'data:text/javascript,alert(1)//', formPath: 'a' }, 'browser')).toThrow(
    'web address',
  );
});
