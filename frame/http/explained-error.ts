/** An error of the app's own that tells the user why a change wasn't sent or confirmed. The message is for the log. */
export class ExplainedError extends Error {
  constructor(
    message: string,
    readonly translationKey: string,
  ) {
    super(message);
  }
}

/** The server may have made the change, but the app can't tell. */
export class UnconfirmedError extends ExplainedError {}
