/**
 * Removes everything that could run code from rich text. The sanitizer is loaded when it is first needed, so await this
 * in `componentWillRender`.
 */
export async function toSafeMarkup(markup: string): Promise<string> {
  const { default: purifier } = await import('dompurify');
  return purifier.sanitize(markup, { ADD_ATTR: ['target'] });
}
