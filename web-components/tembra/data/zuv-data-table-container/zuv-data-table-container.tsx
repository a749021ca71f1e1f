/*
 * Passes a paginator's page range on to the table inside the same frame, so that neither of them
 * needs to know the other. Both page events bubble up from the slotted content to one listener,
 * which looks the table up afresh and writes to its properties. Nothing is stored here, and
 * rendering only adds a wrapper with a width and a border.
 */
import { Component, Element, Host, Listen, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';
import type { PaginatorChangeDetail } from '../zuv-paginator/paginator-change';

/** The frame around a toolbar, a table and a paginator. Hands each page's range to the table. */
@Component({ tag: 'zuv-data-table-container', styleUrl: 'zuv-data-table-container.scss', scoped: true })
export class ZuvDataTableContainer {
  @Element() private host!: HTMLElement;

  /** A CSS width, or "fluid" for the parent's width and no border. */
  @Prop() width?: string;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('zuvPageChanged')
  @Listen('zuvPageWillLoad')
  protected onPageChange({ detail }: CustomEvent<PaginatorChangeDetail>) {
    const table = this.host.querySelector<HTMLZuvDataTableElement | HTMLZuvDataDrivenTableElement>(
      'zuv-data-table, zuv-data-driven-table',
    );
    if (!table) return;
    const paginator = this.host.querySelector('zuv-paginator');
    // `zuv-data-table` declares neither `dataSource` nor `totalItems`, so it gets the range alone.
    if (paginator && 'dataSource' in table) table.totalItems = paginator.totalItems;
    table.range = detail.range;
  }

  render() {
    const isFluid = this.width === 'fluid';
    const style = { width: isFluid ? '100%' : this.width };
    return (
      <Host style={style}>
        <div
          style={style}
          class={{
            'zuv-table-container-wrapper': true,
            'zuv-table-container-wrapper--has-border': !isFluid,
            'zuv-table-container-wrapper--is-borderless': isFluid,
          }}>
          <slot></slot>
        </div>
      </Host>
    );
  }
}
