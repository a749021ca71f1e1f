/** An error of the app's own that tells the user why a change wasn't sent or confirmed. The message is for the log. */
export class ExplainedError extends Error {
  constructor(
    message: string,
    readonly translationKey: string,
    readonly translationParams?: Record<string, string>,
  ) {
    super(message);
  }
}

/** The server may have made the change, but the app can't tell. */
export class UnconfirmedError extends ExplainedError {}

/**
 * A change got no response, so the server may have made it, or may still be working on it. `WriteInterceptor` throws this
 * instead of the HTTP error. The store freezes errors, so nothing can be set on them later.
 */
export class LostChange extends UnconfirmedError {
  readonly since = Date.now();

  /**
   * @param status of the response that came from something in front of the server; 0 if there was none
   * @param found to be called when it turns out that the server has made the change
   */
  constructor(
    readonly status = 0,
    readonly found = () => {},
  ) {
    super('The change got no response.', 'mobile.common.changeUnconfirmed');
  }
}
