export interface UploadError {
  /** Shown under the file. */
  message: string;
  /** False when another try cannot help. */
  allowRetry?: boolean;
}

export type AddUploadError = (key: string, error: UploadError) => void;

/** A file in the list and the state of its upload. */
export class UploadEntry {
  /** "sent" is a success that the row does not show yet. */
  phase: 'listed' | 'pending' | 'sent' | 'uploaded' | 'failed' = 'listed';
  progress: false | 'indeterminate' | number = false;
  readonly errors = new Map<string, UploadError>();
  /** The errors that the row shows: those of a request wait for the end of its progress bar. */
  shownErrors: [string, UploadError][] = [];
  request?: AbortController;
  private thumbnail?: string;

  constructor(readonly file: File) {}

  readonly addError: AddUploadError = (key, error) => void this.errors.set(key, error);

  /** Files with the same key share one row. */
  get key(): string {
    return [this.file.name, this.file.size, this.file.type].join('');
  }

  get canRetry(): boolean {
    return this.shownErrors.length > 0 && this.shownErrors.every(([, { allowRetry }]) => allowRetry !== false);
  }

  get thumbnailUrl(): string | null {
    // A file that the page lists as already uploaded may be only a description, without content.
    if (!this.file.type.includes('image') || !(this.file instanceof Blob)) return null;
    return (this.thumbnail ??= URL.createObjectURL(this.file));
  }

  releaseThumbnail(): void {
    if (this.thumbnail) URL.revokeObjectURL(this.thumbnail);
    this.thumbnail = undefined;
  }
}
