/*
 * Maps note types and visibilities to translation keys, so that the form, the link page, the list
 * and its rows use the same wording.
 */
import { NoteType, NoteVisibility } from '../talent-api';

/**
 * Plural wording for headings and filters, where LINK_KEYS names the single item a note belongs
 * to.
 */
export const NOTE_TYPE_KEYS: Record<NoteType, string> = {
  [NoteType.General]: 'mobile.talent.generalNotes',
  [NoteType.Goal]: 'pellora.Goals',
  [NoteType.Competency]: 'pellora.Competencies',
};

export const LINK_KEYS = {
  [NoteType.General]: 'mobile.talent.generalNotes',
  [NoteType.Goal]: 'pellora.Goal',
  [NoteType.Competency]: 'pellora.Competency',
};

/** The key of the text that tells who can see a note. */
export function visibilityKey(visibility: NoteVisibility, isAboutSomeoneElse: boolean): string {
  // Who the note is about changes the wording for a public note alone.
  return {
    [NoteVisibility.PUBLIC]: isAboutSomeoneElse ? 'pellora.EmployeeCanSeeThisNote' : 'pellora.friendlyPublicVisibility',
    [NoteVisibility.PRIVATE]: 'mobile.notes.onlyMe',
    [NoteVisibility.RESTRICTED]: 'pellora.EmployeeCannotSeeThisNote',
  }[visibility];
}
