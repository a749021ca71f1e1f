/*
 * Renders the heading element of a table and hands its settings on unchanged. Each slot flagged
 * true gets a wrapper that takes the table's slot of that name on to the heading's slot of the
 * same name, and the others leave no empty wrapper behind.
 */
import { type FunctionalComponent, h } from '@stencil/core';

interface HeadingBarProps {
  headerId: string;
  heading?: string;
  headingLevel: number;
  selectionNumber?: number;
  selectionLabel: string;
  selected: boolean;
  /** The table's slots that lead into the bar. */
  slots: Record<string, boolean>;
}

export const HeadingBar: FunctionalComponent<HeadingBarProps> = ({ slots, ...settings }) => (
  <zuv-data-table-header key="heading" {...settings}>
    {Object.keys(slots)
      .filter(name => slots[name])
      .map(name => (
        <div key={name} slot={name}>
          <slot name={name}></slot>
        </div>
      ))}
  </zuv-data-table-header>
);
