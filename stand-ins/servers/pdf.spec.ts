import { PDFDocument } from 'pdf-lib';
import { makePdf } from './pdf';

test('a long table spans several pages, and characters that the font lacks cause no error', async () => {
  const rows = Array.from({ length: 60 }, () => ['Łukasz Wiśniewski, Nguyễn Thị Hoa 😀\n', '1\u202f200,00 €']);
  const pdf = await PDFDocument.load(new Uint8Array(await makePdf({ title: 'Pay', sections: [{ rows }] })));
  expect(pdf.getPageCount()).toBe(2);
});
