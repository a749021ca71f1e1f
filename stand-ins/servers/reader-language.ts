import type { Person } from '@stand-ins/records';

const FRENCH = new Map([
  ['Acknowledge', 'Confirmer la lecture'],
  ['Approve', 'Approuver'],
  ['Approve cancellation', 'Approuver l’annulation'],
  ['Cancel', 'Annuler'],
  ['Cancel time off', 'Annuler le congé'],
  ['Clock off', 'Pointer la sortie'],
  ['Clock on', 'Pointer l’entrée'],
  ['Comment', 'Commenter'],
  ['Deny', 'Refuser'],
  ['Dismiss', 'Ignorer'],
  ['Reject cancellation', 'Refuser l’annulation'],
  ['Shift swap request', 'Demande d’échange de quarts'],
  ['Time off cancellation', 'Annulation de congé'],
  ['Time off request', 'Demande de congé'],
]);

/** The products' servers name requests and decisions in the reader's language; what people wrote stays as it is. */
export const inLanguageOf = ({ language }: Pick<Person, 'language'>, text: string): string =>
  (language === 'fr' && FRENCH.get(text)) || text;
