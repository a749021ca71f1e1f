import { tembraConfig, translateComponentText } from '../../utils';

export interface DocumentViewerPage {
  /** The address of the page's image, which is its thumbnail too. */
  uri: string;
  alt?: string;
  /** Markup that describes the page in detail, for screen readers. */
  caption?: string;
  /** The page's size in layer units, which all positions on the page use too. */
  width?: number;
  height?: number;
}

interface PagePoint {
  /** From 0. */
  pageIndex: number;
  /** From 1. */
  pageNumber: number;
  x: number;
  y: number;
}

export interface PageElementDetail extends PagePoint {
  el: Element;
}

export interface PageDropDetail extends PagePoint {
  originalEvent: DragEvent;
}

export const viewerText = (name: string, english: string): string =>
  translateComponentText(tembraConfig.get('_t'), `DOCUMENT_VIEWER.${name}.message`, english);
