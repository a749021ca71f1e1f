/*
 * Drives the slider with real key presses and with made pointer events, and reads the outcome
 * through `getValue`.
 */
import { inner, mount, recordEvents, userEvent } from '../../../testing';

const setup = (attributes: string) =>
  mount<HTMLZuvSliderElement>(`<zuv-slider aria-label="Hours" ${attributes}></zuv-slider>`);

// With four ticks a step is 25, so 50 goes to 25. PageUp from 95 aims at 105 and stops at 100.
// "30,10" is sorted first, so End takes the lower thumb from 10 to 30.
test.each([
  ['max="1" step="0.1"', '{ArrowRight}{ArrowRight}{ArrowUp}', 0.3],
  ['max="100" ticks="4" snap-to-tick value="50"', '{ArrowLeft}', 25],
  ['value="95"', '{PageUp}', 100],
  ['max="40" value="30,10"', '{End}{Tab}{ArrowRight}', [30, 31]],
])('%s: %s gives %j', async (attributes, keys, value) => {
  const slider = await setup(attributes);
  await userEvent.keyboard(`{Tab}${keys}`);
  expect(await slider.getValue()).toEqual(value);
});

test('a press takes the nearer thumb, which follows the pointer until it is released anywhere', async () => {
  const slider = await setup('max="100" step="10" value="20,60"');
  const ends = recordEvents(slider, 'zuvDragEnd');
  const track = inner(slider, '.slider-track');
  const { left, width } = track.getBoundingClientRect();
  const point = (target: EventTarget, type: string, percent: number) =>
    target.dispatchEvent(new PointerEvent(type, { clientX: left + (width * percent) / 100, bubbles: true }));
  // The middle between 20 and 60 is 40, so 52 takes the upper thumb. The move to 70 comes after
  // the release and changes nothing.
  point(track, 'pointerdown', 52);
  point(document, 'pointermove', 140);
  point(document, 'pointerup', 140);
  point(document, 'pointermove', 70);
  expect([await slider.getValue(), ends.length]).toEqual([[20, 100], 1]);
});
