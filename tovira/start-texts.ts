import signIn from '@auth-flow/texts.en.json';
import session from '@session/texts.en.json';
import core from './core/texts.en.json';

/** The English texts that the app starts with. Outside the shell it signs users in itself. */
export const texts = { ...session, ...signIn, ...core };
