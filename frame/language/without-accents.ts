/** Letters with a stroke, which Unicode doesn't see as an accent. */
const WITHOUT_STROKE: Record<string, string | undefined> = { ł: 'l', Ł: 'L', ø: 'o', Ø: 'O', đ: 'd', Đ: 'D' };

/** Writes "Congés" as "Conges". Letters keep their positions if the text is in the form NFC. */
export const withoutAccents = (text: string): string =>
  text.normalize('NFC').replace(/[\u0080-\uffff]/g, letter => {
    const plain = letter.normalize('NFD').replace(/[\u0300-\u036f]/g, '');
    return WITHOUT_STROKE[letter] ?? (plain.normalize('NFC') || letter);
  });
