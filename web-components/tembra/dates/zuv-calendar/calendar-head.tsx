/*
 * Draws the toolbar above the days and the two grids that pick a month or a year, in functions
 * that keep no state of their own. Values come in through a `CalendarHead`, and clicks go back out
 * through its `toggleGrid`, `choose` and the `onClick` of the arrows. Both grids are drawn whether
 * or not they are open; `shownGrid` decides which one is visible. While drawing, the `ref`
 * callbacks also write the button elements into `buttons`, an object shared with the calendar,
 * which uses it to move the focus.
 */
import { h } from '@stencil/core';
import { chunkArray, parseIsoDate } from '../../utils';
import { text } from '../date-language';

/** What the buttons for the month and the year open. */
export type Grid = 'months' | 'years';
type Arrow = 'prev' | 'next';
/**
 * Partial, as it is empty before the first draw. The grids' names are keys too, so the value of
 * `shownGrid` leads straight to the button that opened it.
 */
export type HeadButtons = Partial<Record<Grid | Arrow, HTMLZuvButtonElement>>;

export interface CalendarHead {
  calendarId: string;
  /** Filled while the head is drawn. */
  buttons: HeadButtons;
  year: number;
  /** From 0 to 11. */
  month: number;
  /**
   * Both limits must be real dates here: `renderYears` counts from the year of one to the year of
   * the other.
   */
  minDate: string;
  maxDate: string;
  shownGrid?: Grid;
  monthLabel: string;
  yearLabel: string;
  arrows: Record<Arrow, { label: string; disabled: boolean; onClick: () => unknown }>;
  toggleGrid: (grid: Grid) => void;
  /**
   * Takes both parts whichever grid was used: the months pass on the year shown, and the years the
   * month shown.
   */
  choose: (year: number, month: number) => void;
}

/** The buttons above the days. */
export function renderHead(head: CalendarHead, shortMonth: string) {
  return (
    <zuv-toolbar class="calendar-buttons" disableWrap disableVerticalPadding>
      <zuv-button-group
        slot="left"
        aria-label={text('TOOLBAR.MONTH_YEAR_ARIA_LABEL.message', 'Month and year button group')}>
        {renderGridButton(head, 'months', {
          id: 'month-button',
          content: shortMonth,
          label: head.monthLabel,
          tooltip: text('CALENDAR.MONTH_SELECTOR_TOOLTIP.message', 'Choose month'),
          automation: 'zuv-date-picker-calendar-month-menu-button',
        })}
        {renderGridButton(head, 'years', {
          id: `year-button-${head.calendarId}`,
          content: String(head.year),
          label: head.yearLabel,
          tooltip: text('CALENDAR.YEAR_SELECTOR_TOOLTIP.message', 'Choose year'),
          automation: 'zuv-date-picker-calendar-year-menu-button',
        })}
      </zuv-button-group>
      <zuv-button-group
        slot="right"
        forIcons
        class={{ invisible: !!head.shownGrid }}
        aria-label={text('TOOLBAR.MONTH_NAVIGATION_ARIA_LABEL.message', 'Month navigation button group')}>
        {renderArrow(head, 'prev')}
        {renderArrow(head, 'next')}
      </zuv-button-group>
    </zuv-toolbar>
  );
}

export function renderMonths(head: CalendarHead, shortNames: string[], fullNames: string[]) {
  const [min, max] = [parseIsoDate(head.minDate), parseIsoDate(head.maxDate)];
  // Months are disabled only if both limits lie in the same year: from 2024-03-10 to 2024-09-20,
  // months 0, 1 and 9 to 11 are.
  const isOneYear = min.getFullYear() === max.getFullYear();
  const cells = shortNames.map((name, month) => (
    <zuv-calendar-grid-cell
      key={`${month}-${name}`}
      value={String(month)}
      selected={month === head.month}
      current={month === new Date().getMonth()}
      disabled={isOneYear && (month < min.getMonth() || month > max.getMonth())}
      gridCellAriaLabel={fullNames[month]}
      onZuvItemSelected={() => head.choose(head.year, month)}>
      {name}
    </zuv-calendar-grid-cell>
  ));
  return renderGrid(head, 'months', head.monthLabel, cells);
}

export function renderYears(head: CalendarHead) {
  const [first, last] = [head.minDate, head.maxDate].map(date => parseIsoDate(date).getFullYear());
  // Both ends count, hence the 1: limits in 2020 and 2024 give five cells.
  const cells = Array.from({ length: last - first + 1 }, (_, index) => first + index).map(year => (
    <zuv-calendar-grid-cell
      key={year}
      value={String(year)}
      selected={year === head.year}
      current={year === new Date().getFullYear()}
      onZuvItemSelected={() => head.choose(year, head.month)}>
      {year}
    </zuv-calendar-grid-cell>
  ));
  return renderGrid(head, 'years', head.yearLabel, cells);
}

/**
 * Cuts the cells into rows of three, so the months fill four rows; the last row of years may be
 * shorter.
 */
function renderGrid({ shownGrid }: CalendarHead, grid: Grid, label: string, cells: unknown[]) {
  return (
    <zuv-calendar-grid class="calendar-grid" aria-label={label} shown={shownGrid === grid}>
      {chunkArray(cells, 3).map(row => (
        <div class="zuv-grid-row" role="row">
          {row}
        </div>
      ))}
    </zuv-calendar-grid>
  );
}

/**
 * Returns the button with its tooltip, which finds it through the same `id`. The spoken label
 * joins the purpose and the present value, as in "Month, Jan".
 */
function renderGridButton(
  { shownGrid, buttons, toggleGrid }: CalendarHead,
  grid: Grid,
  { id, content, label, tooltip, automation }: Record<'id' | 'content' | 'label' | 'tooltip' | 'automation', string>,
) {
  const isShown = shownGrid === grid;
  return [
    <zuv-button
      id={id}
      emphasis="low"
      size="medium"
      inToolbar
      aria-label={`${label}, ${content}`}
      aria-expanded={String(isShown)}
      childIcon={isShown ? 'menu-caret-up' : 'menu-caret-down'}
      data-automation={automation}
      onClick={() => toggleGrid(grid)}
      ref={button => (buttons[grid] = button)}>
      {content}
    </zuv-button>,
    <zuv-tooltip hoverOnly for={id} text={tooltip}></zuv-tooltip>,
  ];
}

/**
 * The id carries `calendarId` to keep the arrows of several calendars in a page apart. An icon has
 * no text, so the label serves as both the spoken name and the tooltip.
 */
function renderArrow({ calendarId, buttons, arrows }: CalendarHead, arrow: Arrow) {
  const id = `${arrow}-button-${calendarId}`;
  const { label, disabled, onClick } = arrows[arrow];
  return [
    <zuv-button
      id={id}
      emphasis="low"
      iconOnly
      inToolbar
      parentIcon={arrow === 'next' ? 'paginate-right' : 'paginate-left'}
      aria-label={label}
      disabled={disabled}
      onClick={onClick}
      ref={button => (buttons[arrow] = button)}></zuv-button>,
    <zuv-tooltip hoverOnly for={id} text={label}></zuv-tooltip>,
  ];
}
