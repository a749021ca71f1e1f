/*
 * Tests charts, tabs, the filter bar, truncated text and the PDF viewer in a real browser, where
 * layout, focus and touch events can be checked. Host components supply the data, and each test
 * mounts one of them with `mountKit`, then uses the returned instance to change inputs and read
 * results. The largest host spreads its content over two tabs, so tests of the filter or the long
 * text open the second tab first. Where the page has to catch up with a change, the checks poll or
 * retry.
 */
import { Component, signal } from '@angular/core';
import { PDFDocument } from 'pdf-lib';
import { BehaviorSubject } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { PlaCharts, PlaSharedModule, SelectorMode, type ChartDatum, type FilterBarConfig } from '../index';
import { PdfViewerComponent } from '../pdf-viewer';
import { mountKit } from '../testing/mount-kit';

@Component({
  imports: [PlaCharts, PlaSharedModule],
  template: `
    <pla-tabs>
      <pla-tab label="Pay">
        <pla-donut-chart legend labels [results]="slices()" />
        <pla-bar-chart [data]="[slices()]" />
        <pla-historical-line [graphData]="history" dataState="success" />
      </pla-tab>
      <pla-tab label="Goals">
        <pla-filter-bar [filterGroup]="filters" />
        <div id="text" [plaTruncateLines]="3" [innerHTML]="text()" (hasTruncated)="wasCut = $event"></div>
      </pla-tab>
    </pla-tabs>
  `,
})
class Insights {
  /**
   * The zero entry must not become a slice, so three remain of four. "Taxes" has a `label` instead
   * of a `name`, which covers both ways to name an entry.
   */
  readonly slices = signal<ChartDatum[]>([
    { name: 'Net pay', value: 1950 },
    { name: 'Gifts', value: 0 },
    { label: 'Taxes', value: 410 },
    { name: 'Deductions', value: 90 },
  ]);
  readonly history = [
    {
      name: 'Headcount',
      series: [12, 14, 13, 17, 21, 19].map((value, month) => ({ name: new Date(2025, month), value })),
    },
  ];
  /**
   * Long enough to need more than three lines. The bold element shows whether truncation keeps the
   * markup.
   */
  readonly text = signal(`<p>Works <b>${'well, with others. '.repeat(40)}</b></p>`);
  /**
   * Stands in for the page's stored filter value: the bar reads it through `fromObservable`, and
   * `save` writes the choice back, so tests can check `status.value`.
   */
  readonly status = new BehaviorSubject<string[]>([]);
  readonly filters: FilterBarConfig = {
    filters: [
      {
        name: 'status',
        label: { value: 'Status' },
        type: SelectorMode.SINGLE_SELECT,
        clearable: true,
        options: [{ value: 'o', label: { value: 'Open' } }],
      },
    ],
    currentValues: { status: { fromObservable: this.status } },
    save: values => this.status.next(values['status']),
  };
  /**
   * Undefined until the directive first reports, so polling for true cannot succeed too early.
   */
  wasCut?: boolean;
}

@Component({
  imports: [PlaCharts],
  template: '<pla-line-chart [graphData]="lines" [xScaleMin]="first()" />',
})
class ShortScale {
  /**
   * Starts the scale after the first two points, whose x values are 1 and 2. The first has the
   * outlying value 1000, which would show up in the chart's text if it still counted.
   */
  readonly first = signal(3);
  readonly lines = [{ name: 'Hours', series: [1000, 10, 30, 20].map((value, index) => ({ name: index + 1, value })) }];
}

@Component({
  imports: [PdfViewerComponent],
  template:
    '<div style="height: 800px"><pla-pdf-viewer [pdfSource]="source()" showRetry (retry)="retries = retries + 1" /></div>',
})
class DocumentPage {
  readonly source = signal<Uint8Array | null>(null);
  retries = 0;
}

const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const slices = () => document.querySelectorAll('.slice').length;

test('a doughnut chart leaves out empty slices, and keeps its slices when the list becomes empty', async () => {
  const insights = await mountKit(Insights);
  expect(slices()).toBe(3);
  insights.slices.set([]);
  // The bar chart gets the same signal, so its empty legend proves that the new list has been
  // rendered. Only then does a count of 3 show that the doughnut kept its slices.
  await expect.poll(() => document.querySelectorAll('pla-bar-chart pla-legend-row').length).toBe(0);
  expect(slices()).toBe(3);
});

test('keys and swipes change the tab, scrolling does not', async () => {
  await mountKit(Insights);
  // Touches the visible tab at (200, 200) and lets go the given number of pixels further right and
  // down.
  const swipe = (across: number, down: number) => {
    const target = document.querySelector('pla-tab[aria-hidden="false"]')!;
    const at = (clientX: number, clientY: number) => [new Touch({ identifier: 1, target, clientX, clientY })];
    target.dispatchEvent(new TouchEvent('touchstart', { bubbles: true, touches: at(200, 200) }));
    target.dispatchEvent(new TouchEvent('touchend', { bubbles: true, changedTouches: at(200 + across, 200 + down) }));
  };
  await userEvent.keyboard('{Tab}{ArrowRight}');
  await expect.element(page.getByRole('tabpanel', { name: 'Goals' })).toBeVisible();
  // Moving 120 to the right goes back to the first tab. The second gesture goes 80 to the left but
  // 300 down, so it has to count as scrolling: taken as a swipe, it would lead to "Goals" again.
  swipe(120, 0);
  swipe(-80, 300);
  await expect.element(page.getByRole('tabpanel', { name: 'Pay' })).toBeVisible();
});

test('a filter is chosen and cleared', async () => {
  const { status } = await mountKit(Insights);
  await page.getByRole('tab', { name: 'Goals' }).click();
  await press('Status');
  await page.getByRole('radio', { name: 'Open' }).click();
  expect(status.value).toEqual(['o']);
  await press('Remove Status');
  expect(status.value).toEqual([]);
});

test('values of charts and filters are read out with their names as the language joins them', async () => {
  // The replaced translation has a space before the colon, so a name joined with a fixed ": "
  // would fail here.
  const { status } = await mountKit(Insights, { 'mobile.common.labelled': '{{label}} : {{value}}' });
  expect(document.querySelector('pla-pie-chart svg')?.ariaLabel).toBe('Net pay : 1950, Taxes : 410, Deductions : 90');
  expect(document.querySelector('pla-historical-line .pla-sr-only')?.textContent).toMatch(
    /^Headcount\. Jan \d+ : 12, /,
  );
  await page.getByRole('tab', { name: 'Goals' }).click();
  status.next(['o']);
  await expect.element(page.getByRole('button', { name: 'Status : Open' })).toBeVisible();
});

test('a line chart with a scale that is shorter than its data ends at its edges', async () => {
  const chart = await mountKit(ShortScale);
  const dots = () => [...document.querySelectorAll('circle title')].map(({ textContent }) => textContent);
  const line = document.querySelector('polyline')!;
  expect([dots(), getComputedStyle(line.parentElement!).overflow]).toEqual([['3: 30', '4: 20'], 'hidden']);
  expect(document.querySelector('pla-line-chart')!.textContent).not.toContain('1000');
  // Now all four points fit the scale, so the clipping that hid the line beyond the edge has to go
  // as well.
  chart.first.set(1);
  await expect.poll(dots).toHaveLength(4);
  expect(getComputedStyle(line.parentElement!).overflow).toBe('visible');
});

test('text is truncated once it is visible, and again when it changes', async () => {
  const insights = await mountKit(Insights);
  const text = document.querySelector<HTMLElement>('#text')!;
  await page.getByRole('tab', { name: 'Goals' }).click();
  await expect.poll(() => insights.wasCut).toBe(true);
  // The ellipsis must directly follow a word character, not a space or a comma, and must be inside
  // the bold element.
  expect(text.querySelector('b')?.textContent).toMatch(/\w…$/);
  expect(text.clientHeight).toBeLessThanOrEqual(3 * parseInt(text.style.lineHeight));
  // The breaks at the end would add a fourth, blank line, but cutting that off must not be
  // reported as truncation.
  insights.text.set('One<br>Two<br>Three<br><br>');
  await expect.poll(() => insights.wasCut).toBe(false);
  expect(text.textContent).toBe('OneTwoThree');
});

test('the same PDF can be shown twice, and a broken one in between shows an error', async () => {
  const pdf = await PDFDocument.create();
  pdf.addPage().drawText('Net pay 1,950.00', { x: 50, y: 750 });
  pdf.addPage();
  const bytes = await pdf.save();
  const screen = await mountKit(DocumentPage);
  const isDrawn = () => expect.element(page.getByText('Net pay 1,950.00')).toBeVisible();
  screen.source.set(bytes);
  await isDrawn();
  // These three bytes are no PDF, so the viewer offers its retry button. The host only counts the
  // tap and leaves the source alone.
  screen.source.set(new Uint8Array([1, 2, 3]));
  await press('Try again');
  expect(screen.retries).toBe(1);
  // Passes the very same array again, which would fail if the first load had transferred or
  // altered its buffer.
  screen.source.set(bytes);
  await isDrawn();
});
