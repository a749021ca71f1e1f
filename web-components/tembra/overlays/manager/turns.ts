/**
 * Runs an overlay's calls to open and close one after the other: an overlay that is closed while its content is still
 * loading doesn't open afterwards, and one that is opened while it closes opens again.
 */
export class OverlayTurns {
  private opening?: Promise<void>;
  private closing?: Promise<unknown>;

  constructor(private readonly overlay: { presented: boolean }) {}

  /**
   * @param prepare places the content; if it fails, nothing is shown
   * @param show presents the overlay
   */
  async present(prepare: () => Promise<void>, show: () => Promise<void>): Promise<void> {
    if (this.overlay.presented) return;
    if (this.opening) return this.opening;
    let shown: Promise<void> | undefined;
    const open = async () => {
      if (this.closing) await this.closing;
      await prepare();
      shown = show();
    };
    this.opening = open();
    try {
      await this.opening;
    } finally {
      this.opening = undefined;
    }
    await shown;
  }

  async dismiss(close: () => Promise<boolean>): Promise<boolean> {
    // The caller that opened it gets the error.
    if (this.opening) await this.opening.catch(() => undefined);
    const closed = close();
    const end = () => (this.closing = undefined);
    this.closing ??= closed.then(end, end);
    return closed;
  }
}
