/** The handler's name on the shell's event bus. */
export const SENDER = 'toviraHandler';
