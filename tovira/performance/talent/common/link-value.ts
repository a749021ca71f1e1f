import type { NoteType } from '../talent-api';

/** "G|<goal id>", "C|<competency id>", or for a general note the letter alone. */
export type LinkValue = string;

export const linkValueOf = (type: NoteType, id?: string): LinkValue => (id ? `${type}|${id}` : type);
