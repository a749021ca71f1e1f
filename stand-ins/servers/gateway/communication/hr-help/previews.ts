/*
 * Counts the pages of an upload and makes a preview of one page: pictures are passed through,
 * other files become a drawn SVG sheet.
 */
import { PDFDocument } from 'pdf-lib';
import { escapeHtml } from '../../../pages';
import type { Upload } from './help-desk';

const isPicture = ({ type }: Upload) => /^image\/(png|jpeg|gif|webp)$/.test(type);

/**
 * Types without a preview, and PDFs that can't be loaded, count as 0 pages instead of failing; the
 * preview route then answers 404.
 */
export async function pageCountOf(file: Upload): Promise<number> {
  if (isPicture(file) || file.type === 'text/plain') return 1;
  if (file.type !== 'application/pdf') return 0;
  return PDFDocument.load(file.bytes).then(
    document => document.getPageCount(),
    () => 0,
  );
}

/** PDFs aren't rendered here: the previews only show the names of the file and the page. */
export function pageOf(file: Upload, page: number): { type: string; bytes: Buffer | string } {
  if (isPicture(file)) return file;
  const lines =
    file.type === 'text/plain' ? file.bytes.toString().split('\n').slice(0, 30) : [file.name, `Page ${page}`];
  return { type: 'image/svg+xml', bytes: sheetOf(lines, 780) };
}

/**
 * Baselines are 32 apart: 56, 88, 120. Lines can come from uploads, so they must be escaped.
 */
export function sheetOf(lines: string[], height: number): string {
  const texts = lines.map((line, index) => `<text x="32" y="${56 + index * 32}">${escapeHtml(line)}</text>`);
  return `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="${height}" viewBox="0 0 600 ${height}" font-family="sans-serif" font-size="22"><rect width="600" height="${height}" fill="#fff" stroke="#ccc"/>${texts.join('')}</svg>`;
}
