/*
 * Runs the avatar in a real page and checks the order of its picture loading, its fallback to
 * initials, its colour warning and its behaviour as a link. Loading depends on visibility, so the
 * tests scroll or hide the avatar to decide when a picture may load.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

/**
 * The name becomes part of the data address, so two people get different pictures without any
 * network.
 */
const picture = (name: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg"><title>${name}</title></svg>`)}`;

afterEach(() => vi.restoreAllMocks());

test('initials show without a picture', async () => {
  const avatar = await mount<HTMLZuvAvatarElement>('<zuv-avatar src="" initials="ab"></zuv-avatar>');
  expect(inner(avatar, '.avatar-initials').textContent).toBe('AB');
  // An empty address shows the initials but doesn't set the class, which needs null or undefined.
  expect(avatar.classList.contains('zuv-avatar--displayInitial')).toBe(false);
  avatar.src = undefined;
  await settled();
  expect(avatar.classList.contains('zuv-avatar--displayInitial')).toBe(true);
});

test('a picture below the fold is downloaded once it is scrolled into view', async () => {
  const page = await mount(`<div style="padding-top: 5000px"><zuv-avatar src="${picture('Ada')}"></zuv-avatar></div>`);
  const avatar = inner<HTMLZuvAvatarElement>(page, 'zuv-avatar');
  expect(inner(avatar, 'img').hasAttribute('src')).toBe(false);
  const loaded = nextEvent<HTMLElement>(page, 'zuvImgDidLoad');
  avatar.scrollIntoView();
  expect((await loaded).detail).toBe(avatar);
});

test('a new person is never shown with the previous person’s picture', async () => {
  const avatar = await mount<HTMLZuvAvatarElement>(`<zuv-avatar src="${picture('Ada')}"></zuv-avatar>`);
  const errors = recordEvents(avatar, 'zuvError');
  // The picture may have loaded before the listener is added, and then waiting for the event would
  // never end.
  if (!inner<HTMLImageElement>(avatar, 'img').complete) await nextEvent(avatar, 'zuvImgDidLoad');
  // Without a box the avatar can't intersect the viewport, so its observer holds the new picture
  // back.
  avatar.style.display = 'none'; // nothing loads for now
  avatar.src = picture('Grace');
  await settled();
  expect(inner(avatar, 'img').hasAttribute('src')).toBe(false);
  const loaded = nextEvent(avatar, 'zuvImgDidLoad');
  avatar.style.display = '';
  await loaded;
  expect(inner<HTMLImageElement>(avatar, 'img').src).toBe(picture('Grace'));
  // Taking the address off the image between the two pictures must not count as a failure.
  expect(errors).toHaveLength(0);
});

test('a broken picture is reported and can make way for the initials', async () => {
  const avatar = await mount<HTMLZuvAvatarElement>('<zuv-avatar initials="ab"></zuv-avatar>');
  const failed = nextEvent(avatar, 'zuvError');
  avatar.src = 'data:image/png,broken';
  await failed;
  // A failure only marks the picture as broken; the initials return once the page clears the
  // address.
  expect(inner(avatar, 'img')).toBeTruthy();
  avatar.src = undefined;
  await settled();
  expect(inner(avatar, '.avatar-initials').textContent).toBe('AB');
});

test('only the old colour names log a warning', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const avatar = await mount<HTMLZuvAvatarElement>('<zuv-avatar color="3"></zuv-avatar>');
  // Neither "3" nor "red" is an old name, so both give index -1, and -1 + 1 = 0 means no warning.
  avatar.color = 'red';
  await settled();
  expect(warn).not.toHaveBeenCalled();
  // "teal" has index 4 among the old names, hence the suggested '5'. Its class is still set.
  avatar.color = 'teal';
  await settled();
  expect(avatar.classList.contains('zuv-avatar-teal')).toBe(true);
  expect(warn).toHaveBeenCalledExactlyOnceWith(
    "The color 'teal' set to an avatar component is deprecated and will be removed in the next major release, consider replace it with '5'.",
  );
});

test('a linked avatar is followed once by pointer, Enter, Space and script', async () => {
  const avatar = await mount<HTMLZuvAvatarElement>(
    '<zuv-avatar href="#ada" avatar-aria-label="Ada" initials="a"></zuv-avatar>',
  );
  // Listening on the parent shows what leaves the avatar, so a click that is redirected to the
  // link and also let through would count twice.
  const clicks = recordEvents(avatar.parentElement!, 'click');
  const focus = recordEvents(avatar, 'zuvFocus');
  await userEvent.click(avatar);
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard(' ');
  avatar.click();
  expect(clicks).toHaveLength(4);
  // The avatar keeps its focus after the first click, so the later steps add no focus event.
  expect(focus).toHaveLength(1);
  await expectAccessible(avatar);

  // An empty address removes the link here, unlike in the group. Space then clicks nothing, and
  // only the scripted click raises the count from 4 to 5.
  avatar.href = '';
  await settled();
  avatar.dispatchEvent(new KeyboardEvent('keyup', { keyCode: 32 } as KeyboardEventInit));
  avatar.click();
  expect(clicks).toHaveLength(5);
  expect(inner(avatar, '.avatar-initials').closest('a')).toBeNull();
});
