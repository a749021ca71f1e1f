/*
 * Tests how a document width is turned into a breakpoint, and what follows from that for split
 * view and media queries. The setup fakes the width and the device details before it injects the
 * service.
 */
import { TestBed } from '@angular/core/testing';
import { DeviceDetailsService } from '@frame/device';
import { firstValueFrom, of } from 'rxjs';
import { ResponsiveService } from './responsive.service';

function setup(width: number, isTablet = false): ResponsiveService {
  // Must precede the injection, as the service measures this element. The first measurement needs
  // no resize event.
  vi.spyOn(document.documentElement, 'clientWidth', 'get').mockReturnValue(width);
  TestBed.configureTestingModule({
    providers: [{ provide: DeviceDetailsService, useValue: { deviceDetails: of({ isTablet }) } }],
  });
  return TestBed.inject(ResponsiveService);
}

test.each([
  [0, 'XXXS'],
  [324, 'XXXS'],
  [325, 'XXS'],
  [767, 'XS'],
  [768, 'S'],
  [1600, 'XXXL'],
  [-1, null],
])('a width of %i is %s', (width, breakpoint) => {
  expect(setup(0).determineBreakpointForWidth(width)).toBe(breakpoint);
});

// 800 px is breakpoint S, enough for tablets only; 960 px is M, enough for any device.
test.each([
  { width: 800, isTablet: false, isSplit: false },
  { width: 800, isTablet: true, isSplit: true },
  { width: 960, isTablet: false, isSplit: true },
])('two pages stand side by side at $width, tablet $isTablet: $isSplit', async ({ width, isTablet, isSplit }) => {
  expect(await firstValueFrom(setup(width, isTablet).isSplitViewSupported)).toBe(isSplit);
});

test('a media query covers only one breakpoint, or that and all larger ones', () => {
  const responsive = setup(0);
  // The upper end is one pixel below M, which starts at 960. XXXL has no successor and stays
  // open-ended.
  expect(responsive.getMediaQuery('S', 'exact')).toBe('(min-width: 768px) and (max-width: 959px)');
  expect(responsive.getMediaQuery('XXXL', 'exact')).toBe('(min-width: 1600px)');
  expect(responsive.getMediaQuery('XXXS')).toBe('(min-width: 0px)');
  expect(responsive.getMediaQuery('XXXXL')).toBeNull();
});
