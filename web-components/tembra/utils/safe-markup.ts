/**
 * Rich text from a server, without what could run code. What cleans it is loaded only where there is some, so wait for
 * it in `componentWillRender`.
 */
export async function toSafeMarkup(markup: string): Promise<string> {
  const { default: purifier } = await import('dompurify');
  return purifier.sanitize(markup, { ADD_ATTR: ['target'] });
}
