/** Writes "Congés" as "Conges". Letters keep their positions if the text is in the form NFC. */
export const withoutAccents = (text: string): string =>
  text.normalize('NFC').replace(/[\u0080-\uffff]/g, letter => {
    const plain = letter.normalize('NFD').replace(/[\u0300-\u036f]/g, '');
    return plain.normalize('NFC') || letter;
  });
