/** For `createAction`: an action of the form {`type`, `payload`}. */
export const withPayload =
  <T>() =>
  (payload: T) => ({ payload });

/** The same for an action that may come without a payload. */
export const withOptionalPayload =
  <T>() =>
  (payload?: T) => ({ payload });
