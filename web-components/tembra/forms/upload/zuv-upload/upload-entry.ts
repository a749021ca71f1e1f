export interface UploadError {
  /** Shown under the file. */
  message: string;
  /** False when another try cannot help. */
  allowRetry?: boolean;
}

export type AddUploadError = (key: string, error: UploadError) => void;

/** A file of the list, and how far it has come. */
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

  /** Files that are equal in it are one row. */
  get key(): string {
    return [this.file.name, this.file.size, this.file.type].join('');
  }

  get canRetry(): boolean {
    return this.shownErrors.length > 0 && this.shownErrors.every(([, { allowRetry }]) => allowRetry !== false);
  }

  get thumbnailUrl(): string | null {
    // What a page lists as uploaded before may only describe a file.
    if (!this.file.type.includes('image') || !(this.file instanceof Blob)) return null;
    return (this.thumbnail ??= URL.createObjectURL(this.file));
  }

  releaseThumbnail(): void {
    if (this.thumbnail) URL.revokeObjectURL(this.thumbnail);
    this.thumbnail = undefined;
  }
}
