/*
 * Checks when the image gets its address, which events follow, and when missing alternative text
 * is logged. Data addresses are used, so no server takes part.
 */
import { inner, mount, nextEvent, recordEvents, settled } from '../../testing';

/**
 * The colour only ends up in the title, which is enough to make two addresses differ.
 */
const picture = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg"><title>${color}</title></svg>`)}`;

afterEach(() => vi.restoreAllMocks());

test('an image below the fold is downloaded once it is scrolled into view', async () => {
  const page = await mount('<div style="padding-top: 5000px"><zuv-img alt="Red"></zuv-img></div>');
  const image = inner<HTMLZuvImgElement>(page, 'zuv-img');
  image.src = picture('red');
  await settled();
  expect(inner(image, 'img').hasAttribute('src')).toBe(false);
  // Listens before scrolling, so the load event cannot slip by unseen.
  const loaded = nextEvent(image, 'zuvImgDidLoad');
  image.scrollIntoView();
  await loaded;
  expect(inner<HTMLImageElement>(image, 'img').src).toBe(picture('red'));
});

test('a broken address is reported, and a new one loads at once', async () => {
  const image = await mount<HTMLZuvImgElement>('<zuv-img alt="Red"></zuv-img>');
  const loads = recordEvents(image, 'zuvImgDidLoad');
  const failed = nextEvent(image, 'zuvError');
  // The data is no valid PNG, so the browser fires an error instead of a load.
  image.src = 'data:image/png,broken';
  await failed;
  expect(loads).toHaveLength(0);
  const loaded = nextEvent(image, 'zuvImgDidLoad');
  // No scrolling is needed here: a new src starts a new observer, which reports at once that the
  // image is in view.
  image.src = picture('blue');
  await loaded;
});

test('an image without alternative text logs a warning unless it is decoration', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await mount('<zuv-img accessibility-role="presentation"></zuv-img>');
  expect(warn).not.toHaveBeenCalled();
  await mount('<zuv-img></zuv-img>');
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    '[img] "Alt" tag is needed for accessibility with zuv-img unless "accessibilityRole" attribute is set to "presentation".',
  );
});
