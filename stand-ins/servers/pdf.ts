import { PDFDocument, type PDFFont, rgb, StandardFonts } from 'pdf-lib';

export interface PdfSection {
  heading?: string;
  paragraphs?: string[];
  /** Titles of the table's columns. */
  columns?: string[];
  /** A table. The first cell of each row is aligned left, the others right. */
  rows?: string[][];
  /** A bold row at the end. */
  total?: string[];
  onNewPage?: boolean;
}

export interface PdfContent {
  title: string;
  subtitle?: string;
  sections: PdfSection[];
}

const PAGE = { width: 612, height: 792, margin: 54 };
const RIGHT = PAGE.width - PAGE.margin;
const COLUMN_WIDTH = 84;
const TEXT_SIZE = 10;

/** Creates a real PDF with as many pages as needed: `reply.type('application/pdf').send(await makePdf(...))`. */
export async function makePdf({ title, subtitle, sections }: PdfContent): Promise<Buffer> {
  const document = await PDFDocument.create();
  document.setTitle(title);
  const regular = await document.embedFont(StandardFonts.Helvetica);
  const bold = await document.embedFont(StandardFonts.HelveticaBold);
  const known = new Set(regular.getCharacterSet());
  let page = document.addPage([PAGE.width, PAGE.height]);
  let y = PAGE.height - PAGE.margin;

  // The built-in fonts throw an error for letters that they lack, as in "Łukasz" and "Nguyễn".
  const printable = (text: string) =>
    [...text.replace(/\s/g, ' ').replace(/Ł/g, 'L').replace(/ł/g, 'l')]
      .map(letter => [letter, letter.normalize('NFD')[0]!].find(form => known.has(form.codePointAt(0)!)) ?? '?')
      .join('');

  function turnPage(): void {
    page = document.addPage([PAGE.width, PAGE.height]);
    y = PAGE.height - PAGE.margin;
  }

  function nextLine(size: number): void {
    if (y - size * 1.6 < PAGE.margin) turnPage();
    y -= size * 1.6;
  }

  function write(text: string, font: PDFFont, size: number): void {
    const lines = [''];
    for (const word of printable(text).split(' ')) {
      const longer = `${lines.at(-1)} ${word}`.trim();
      if (font.widthOfTextAtSize(longer, size) > RIGHT - PAGE.margin) lines.push(word);
      else lines[lines.length - 1] = longer;
    }
    for (const line of lines) {
      nextLine(size);
      page.drawText(line, { x: PAGE.margin, y, font, size });
    }
  }

  function writeRow(cells: string[], font: PDFFont): void {
    nextLine(TEXT_SIZE);
    cells.map(printable).forEach((cell, index) => {
      const end = RIGHT - (cells.length - 1 - index) * COLUMN_WIDTH;
      const x = index === 0 ? PAGE.margin : end - font.widthOfTextAtSize(cell, TEXT_SIZE);
      page.drawText(cell, { x, y, font, size: TEXT_SIZE });
    });
    page.drawLine({
      start: { x: PAGE.margin, y: y - 4 },
      end: { x: RIGHT, y: y - 4 },
      thickness: 0.5,
      color: rgb(0.8, 0.8, 0.8),
    });
  }

  write(title, bold, 20);
  if (subtitle) write(subtitle, regular, 12);
  for (const { heading, paragraphs = [], columns, rows = [], total, onNewPage } of sections) {
    if (onNewPage) turnPage();
    else y -= 12;
    if (heading) write(heading, bold, 13);
    for (const paragraph of paragraphs) {
      write(paragraph, regular, TEXT_SIZE);
      y -= 6;
    }
    if (columns) writeRow(columns, bold);
    for (const row of rows) writeRow(row, regular);
    if (total) writeRow(total, bold);
  }
  return Buffer.from(await document.save());
}
