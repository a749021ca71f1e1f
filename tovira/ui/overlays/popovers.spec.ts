/*
 * Checks that the popover service cleans up its invisible anchor, and that the positions are right
 * at the edge of the window. The first test goes through one success and two failures with a fake
 * controller; the second one only calculates with rectangles.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore } from '@ngrx/store';
import { PopoverPositioning } from './popover-positioning';
import { PopoverService } from './popover.service';

const refuse = () => Promise.reject(new Error('refused'));

test.each([
  ['is presented', async () => ({ present: async () => undefined })],
  ['cannot be created', refuse],
  ['cannot be presented', async () => ({ present: refuse })],
])('no invisible anchor stays over the page when a popover %s', async (_, create) => {
  TestBed.configureTestingModule({ providers: [provideStore()] });
  // The fake `load` takes the place of Ionic's controller. It is protected in the service, hence
  // the cast.
  const popovers = Object.assign(TestBed.inject(PopoverService), { load: async () => ({ create }) }) as unknown;
  // This element is never attached to the document, so the queries below can only find its copy.
  const event = { target: document.createElement('mark') } as unknown as Event;

  const creation = (popovers as PopoverService).create({ component: 'div', event });
  // Without an `await` in between, this shows that the copy is added synchronously.
  expect(document.querySelector('mark')).not.toBeNull();
  // Both kinds of failure end here, because only the anchor matters.
  await creation.then(popover => popover.present()).catch(() => undefined);
  expect(document.querySelector('mark')).toBeNull();
});

test('in the corner of the window, a popover flips and moves up, and its caret still points at the target', () => {
  const target = { top: innerHeight - 20, left: innerWidth - 20, width: 20, height: 20 };
  const content = { top: 0, left: 0, width: 200, height: 100 };
  const caret = { top: 0, left: 0, width: 10, height: 10 };

  expect(PopoverPositioning.determinePlacement('right', content, target, 5)).toBe('left');
  expect(PopoverPositioning.determinePlacement('bottom', content, target, 5)).toBe('top');
  // Centred, the content would start 60 above the window's lower edge and exceed it by 40, so it
  // starts at 100 above. On the left, 20 + 200 + 5 = 225.
  expect(PopoverPositioning.positionContent('left', content, target, 5, 'center')).toEqual({
    top: innerHeight - 100,
    left: innerWidth - 225,
  });
  // Half the content minus half the caret, plus the shift: 50 - 5 + 40 = 85. The caret's centre is
  // then 10 above the window's edge, like the target's.
  expect(PopoverPositioning.positionCaret('left', content, target, caret, 'center')).toEqual({ top: 85, left: 200 });
});
