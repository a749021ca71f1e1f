/** For `createAction`: an action of the form {`type`, `payload`}. */
export const withPayload =
  <T>() =>
  (payload: T) => ({ payload });

/** The same for an action whose payload is optional. */
export const withOptionalPayload =
  <T>() =>
  (payload?: T) => ({ payload });
