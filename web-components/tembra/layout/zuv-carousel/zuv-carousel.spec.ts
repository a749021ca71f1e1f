/*
 * Runs the carousel with the real slider engine and checks focus, events, announcements and slide
 * positions from the outside. The helpers mount numbered slides, read which bullets are focused or
 * reachable by Tab, and imitate a drag with the mouse. Moves finish asynchronously, so where a
 * test needs the end of one, it creates the `nextEvent` promise before the action and awaits it
 * afterwards; otherwise the event could pass unnoticed.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

const slides = (count: number) =>
  Array.from({ length: count }, (_, index) => `<zuv-slide><button>In ${index + 1}</button></zuv-slide>`).join('');

const mountCarousel = (attributes: string, count = 5) =>
  mount<HTMLZuvCarouselElement>(`<zuv-carousel ${attributes}>${slides(count)}</zuv-carousel>`);

const getBullets = (carousel: Element) =>
  Array.from(carousel.querySelectorAll<HTMLElement>('.swiper-pagination-bullet'));
const getFocusedBullet = (carousel: Element) => getBullets(carousel).indexOf(document.activeElement as HTMLElement);
/**
 * Gives the positions of the bullets that Tab can reach: [1] means the second bullet and no other.
 */
const getTabStops = (carousel: Element) =>
  getBullets(carousel).flatMap((bullet, index) => (bullet.tabIndex === 0 ? [index] : []));

/**
 * A negative distance drags to the left. It must be far enough to change the slide, since the wait
 * is for `zuvSlideDidChange`.
 */
async function swipe(carousel: Element, distance: number) {
  const slide = carousel.querySelector('.swiper-slide-active')!;
  const send = (type: string, x: number) =>
    slide.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        cancelable: true,
        pointerId: 1,
        pointerType: 'mouse',
        clientX: x,
        clientY: 10,
      }),
    );
  const ended = nextEvent(carousel, 'zuvSlideDidChange');
  send('pointerdown', 200);
  // Moves in quarters: for -100 the pointer passes 175, 150, 125 and 100.
  for (const part of [0.25, 0.5, 0.75, 1]) send('pointermove', 200 + part * distance);
  send('pointerup', 200 + distance);
  await ended;
}

test('the bullets are one tab stop, arrows walk along them, Enter and Space move the slides', async () => {
  const carousel = await mountCarousel('pager');
  // The first Tab lands on the button in slide 1, as the hidden slides are inert; the second
  // reaches the active bullet.
  await userEvent.keyboard('{Tab}{Tab}');
  expect(getFocusedBullet(carousel)).toBe(0);
  await userEvent.keyboard('{ArrowRight}');
  expect(getFocusedBullet(carousel)).toBe(1);
  // Arrows move just the focus; the slide stays until Enter or Space clicks the bullet.
  expect(await carousel.getActiveIndex()).toBe(0);

  let changed = nextEvent(carousel, 'zuvSlideDidChange');
  await userEvent.keyboard('{Enter}');
  await changed;
  expect(await carousel.getActiveIndex()).toBe(1);

  // From bullet 1 the focus goes to 2, 3 and 4; the fourth key finds no next sibling and changes
  // nothing.
  await userEvent.keyboard('{ArrowRight}{ArrowDown}{ArrowRight}{ArrowRight}');
  expect(getFocusedBullet(carousel)).toBe(4);
  changed = nextEvent(carousel, 'zuvSlideDidChange');
  await userEvent.keyboard(' ');
  await changed;
  expect(await carousel.isEnd()).toBe(true);
  expect(getTabStops(carousel)).toEqual([4]);
});

test('arrows stay inside the window of a dynamic row', async () => {
  const carousel = await mountCarousel('dynamic-pager', 8);
  getBullets(carousel)[0]!.focus();
  // With slide 0 active, the window ends at the bullet marked `-next-next`, index 2, so the last
  // two keys have no effect.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(getFocusedBullet(carousel)).toBe(2);
});

// If the engine already counts the new slide as active when the drag ends, it reports a reset
// instead of a move forward. The carousel therefore compares with the slide that last stood still
// and takes the direction from the drag: -340 is below 0, so forward in left-to-right text.
test.each([-100, -340])('after a swipe of %i px only the new slide can be reached', async distance => {
  const carousel = await mountCarousel('pager');
  const events = ['zuvSlideTouchStart', 'zuvSlideDrag', 'zuvSlideTouchEnd', 'zuvSlideNextStart', 'zuvSlideNextEnd'];
  const counts = events.map(name => recordEvents(carousel, name));
  await swipe(carousel, distance);
  expect(getTabStops(carousel)).toEqual([1]);
  expect(counts.every(({ length }) => length > 0)).toBe(true);
  (document.activeElement as HTMLElement).blur();
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toHaveTextContent('In 2');
  await userEvent.keyboard('{Tab}');
  expect(getFocusedBullet(carousel)).toBe(1);
});

test('a method called right after the carousel was added waits for the slides, and moves the focus', async () => {
  await mount('<div></div>');
  const place = document.createElement('div');
  place.innerHTML = `<zuv-carousel>${slides(3)}</zuv-carousel>`;
  document.body.append(place);
  onTestFinished(() => place.remove());
  const carousel = place.querySelector('zuv-carousel')!;
  // Before the element is defined it has no `slideNext` to call. Once defined, the call may still
  // come before the engine exists, and then `getSwiper` queues it until `startEngine` answers.
  await customElements.whenDefined('zuv-carousel');
  await carousel.slideNext();
  expect(await carousel.getActiveIndex()).toBe(1);
  expect(carousel.querySelector('zuv-button, zuv-tooltip')).toBeNull();

  const [, second, third] = carousel.querySelectorAll('zuv-slide');
  second!.querySelector('button')!.focus();
  await carousel.slideNext();
  // Slide 2 had the focus inside it when it went out of view, so `settleSlides` focuses the
  // visible slide before it makes the hidden ones inert.
  expect(document.activeElement).toBe(third);
  expect(third).toHaveAccessibleName('3 / 3');
});

test('the buttons take their names from the options where these have some', async () => {
  const carousel = await mountCarousel('nav-buttons', 2);
  // New options make the carousel replace its engine after the next render, hence the wait.
  carousel.options = { a11y: { nextSlideMessage: 'Next offer', prevSlideMessage: '' } };
  await settled();
  const previous = inner(inner(carousel, '.swiper-button-prev'), 'button');
  const next = inner(inner(carousel, '.swiper-button-next'), 'button');
  expect(next).toHaveAccessibleName('Next offer');
  expect(previous).not.toBeVisible();

  next.focus();
  const changed = nextEvent(carousel, 'zuvSlideDidChange');
  await userEvent.keyboard('{Enter}');
  await changed;
  expect(await carousel.getActiveIndex()).toBe(1);
  expect(previous).toHaveAccessibleName('Previous slide');
  expect(next).not.toBeVisible();
  // With two slides, this move reaches the end and the focused button disappears;
  // `passButtonFocusOn` hands the focus to the other one.
  expect(document.activeElement).toBe(inner(carousel, '.swiper-button-prev'));
});

test('the number of the new slide is read out a second after the change', async () => {
  const carousel = await mountCarousel('');
  const region = inner(carousel, '.swiper-notification');
  // Faked after mounting, so that loading runs on real time; from here the test itself decides
  // when the announcement is due.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  await carousel.slideTo(2);
  vi.advanceTimersByTime(999);
  expect(region).toHaveTextContent('');
  vi.advanceTimersByTime(1);
  expect(region).toHaveTextContent('Slide 3');

  carousel.pageChangeAriaText = 'Offer {{index}}';
  await carousel.slideTo(4);
  // Index 4 is the last of five slides, so the edge message appears at once and gives way to the
  // slide's number after the delay.
  expect(region).toHaveTextContent('This is the last slide');
  vi.advanceTimersByTime(1000);
  expect(region).toHaveTextContent('Offer 5');
});

test('with loop the slides wrap around endlessly', async () => {
  const carousel = await mountCarousel('loop pager', 3);
  const shown: (string | null)[] = [];
  // Seven moves over three slides from index 0 end at 7 mod 3 = 1, coming from 0.
  for (let move = 0; move < 7; move++) {
    await carousel.slideNext(0);
    shown.push(carousel.querySelector('.swiper-slide-active')!.textContent);
  }
  expect(shown).toEqual([2, 3, 1, 2, 3, 1, 2].map(number => `In ${number}`));
  expect(await carousel.getActiveIndex()).toBe(1);
  expect(await carousel.getPreviousIndex()).toBe(0);
  expect(getTabStops(carousel)).toEqual([1]);

  const changed = nextEvent(carousel, 'zuvSlideDidChange');
  await carousel.slideTo(2);
  await changed;
  // With `loop` the end is judged by the real index: 2 equals 3 slides minus 1.
  expect(await carousel.isEnd()).toBe(true);
});

test('added slides get their bullets, and a carousel that is moved in the page keeps its current slide', async () => {
  const carousel = await mountCarousel('pager', 2);
  carousel.append(Object.assign(document.createElement('zuv-slide'), { textContent: 'Added' }));
  await settled();
  await carousel.update();
  expect(await carousel.length()).toBe(3);
  expect(getBullets(carousel).map(bullet => bullet.ariaLabel)).toEqual([1, 2, 3].map(index => `Go to slide ${index}`));
  // The new tooltips replace the two from before; if they were added to them, there would be five.
  expect(carousel.querySelectorAll('zuv-tooltip')).toHaveLength(3);
  await carousel.slideTo(2, 0);

  const place = document.createElement('section');
  carousel.before(place);
  // Moving the element disconnects and reconnects it: the old engine is destroyed after its index
  // 2 is stored, and the new one starts from there.
  place.append(carousel);
  expect(await carousel.getActiveIndex()).toBe(2);
  expect(carousel.querySelector('.swiper-slide-active')).toHaveTextContent('Added');
  await expectAccessible(carousel);
});
