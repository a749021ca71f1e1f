/*
 * Runs whole file texts through toSafeSvg and checks its two outcomes: the markup of the drawing,
 * or an empty string. Accepted drawings are compared exactly, so these fixtures are written as
 * outerHTML serialises them, with double quotes and explicit closing tags.
 */
import { toSafeSvg } from './safe-svg';

const drawing = '<svg viewBox="0 0 1 1"><path d="M0 0h1v1z"></path></svg>';

test.each([
  ['a declaration and a comment before it', `<?xml version="1.0"?><!-- made by hand -->${drawing}`],
  ['more elements after it', `${drawing}<p>More</p>`],
  ['text before it', `Icon: ${drawing}`],
])('takes the drawing out of a file with %s', (_, text) => {
  expect(toSafeSvg(text)).toBe(drawing);
});

test('a value that only begins like an event handler is harmless', () => {
  // The value `one` begins with "on", but only attribute names are tested for that. `javascript:`
  // stands in a text node here, and isSafe looks only at elements and their attributes.
  const text = '<svg font-family="one"><text>javascript: the language</text></svg>';
  expect(toSafeSvg(text)).toBe(text);
});

test.each([
  ['no drawing', '<!doctype html><html><body><h1>Not found</h1></body></html>'],
  ['a script', '<svg><g><script>alert(1)</script></g></svg>'],
  ['an event handler', '<svg><image href="x" onerror="alert(1)"/></svg>'],
  ['an event handler in capitals', '<svg ONLOAD="alert(1)"></svg>'],
  ['a link that runs script', '<svg><a href=" java&#10;script:alert(1)"><path/></a></svg>'],
  [
    'an animation that writes a script into a link',
    '<svg><a><animate attributeName="href" values="#;javascript:alert(1)"/></a></svg>',
  ],
  [
    'a frame',
    '<svg><foreignObject><iframe srcdoc="&lt;script&gt;alert(1)&lt;/script&gt;"></iframe></foreignObject></svg>',
  ],
  // Plain text in the file, but an `img` element once the markup is parsed again.
  [
    'markup that changes when it is shown',
    '<svg><foreignObject><form><math><mtext></form><form><mglyph><style></math><img src=x onerror=alert(1)>',
  ],
])('refuses a file with %s', (_, text) => {
  expect(toSafeSvg(text)).toBe('');
});
