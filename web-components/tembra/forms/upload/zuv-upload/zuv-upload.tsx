import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import {
  type ComponentTextOptions,
  applyFocusVisible,
  createKzrLogger,
  fileMatchesAccept,
  makeUniqueId,
  tembraConfig,
  toByteUnit,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';
import { fileSizeUnit } from '../file-size';
import { type AddUploadError, UploadEntry, type UploadError } from './upload-entry';

/** The progress bar of a faster upload would only flicker. */
const MINIMUM_DISPLAY_TIME = 750;
/** With this address every file succeeds without a request. */
const MOCK_SUCCESS = 'zuv-mock-success';

const text = (key: string, english: string, options?: ComponentTextOptions) =>
  translateComponentText(tembraConfig.get('_t'), key, english, options);
const uploadFailed = (): UploadError => ({ message: text('UPLOAD.UPLOAD_FAIL.message', 'The upload failed.') });

/**
 * A field that checks the files which the user picks or drops, and sends each by a request of its own, as the form
 * field "file". Messages go into the slot "assistive".
 */
@Component({ tag: 'zuv-upload', styleUrl: 'zuv-upload.scss', shadow: true })
export class ZuvUpload {
  private readonly uploadId = makeUniqueId('upload');
  private readonly logger = createKzrLogger('zuv-upload');
  private dropzone?: HTMLZuvDropzoneElement;
  private uploaded: File[] = [];
  private inProgress = 0;

  @Element() private host!: HTMLElement;

  /** Draws the field as wrong. */
  @Prop() error = false;
  @Prop() inputAriaDescribedby?: string;
  @Prop() icon = 'upload';
  @Prop() disabled = false;
  /** Name of the file input; the field of the request is always "file". */
  @Prop() name = 'file';
  /** Same as for a native file input. */
  @Prop() accept?: string;
  @Prop() maxNumberOfFiles: number | null = null;
  /** In bytes. */
  @Prop() maxFileSize: number | null = null;
  /** Where each file goes. While it is empty every upload fails. */
  @Prop() url = '';
  @Prop() fetchOptions: RequestInit = { method: 'POST' };
  /** The page's own check of a file, after those of size and type. */
  @Prop() check: (file: File, addError: AddUploadError) => boolean | Promise<boolean> = () => true;
  /** Judges whether an upload has succeeded; by default, by the status of the response. */
  @Prop() checkResponse: (
    file: File,
    response: Response | undefined,
    error: unknown,
    addError: AddUploadError,
  ) => boolean | Promise<boolean> = (_file, response, error, addError) => {
    if (response?.ok && !error) return true;
    addError('upload', uploadFailed());
    return false;
  };
  @Prop() largeHeight = false;
  @Prop() noIcons = false;
  /** Image files are shown as thumbnails in their rows. */
  @Prop() allowThumbnails = false;
  @Prop() uploadFileRemovedCallback: () => void = () => {};
  @Prop() uploadFileClearedCallback: () => void = () => {};
  @Prop() uploadFileAbortedCallback: () => void = () => {};

  @State() private entries: UploadEntry[] = [];
  @State() private hasError = false;
  /** Names of the files that were just picked although they are listed. */
  @State() private repeated: string[] = [];

  /** The checks of a file begin. */
  @Event() zuvUploadFileSubmitted!: EventEmitter<File>;
  /** The request of a file has ended, well or not. */
  @Event() zuvUploadFileLoadingFinished!: EventEmitter<File>;
  @Event() zuvUploadFileAborted!: EventEmitter<{ file: File }>;
  /** A file with errors was taken off the list. */
  @Event() zuvUploadFileCleared!: EventEmitter<{ file: File }>;
  /** The user has deleted an uploaded file. Deleting it on the server is up to the page. */
  @Event() zuvUploadFileRemoved!: EventEmitter<{ file: File }>;
  /** `deleteFiles` has run. */
  @Event() zuvUploadFileBulkRemoved!: EventEmitter<void>;
  /** A row shows errors. */
  @Event() zuvUploadFileErrorGenerated!: EventEmitter<{ file: File; errors: Map<string, UploadError> }>;
  @Event() zuvUploadAllErrorsCleared!: EventEmitter<void>;

  componentWillLoad() {
    this.updateInternalStates();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    applyFocusVisible(this.host.shadowRoot!, true);
    void this.dropzone?.setFiles(this.files);
  }

  disconnectedCallback() {
    for (const entry of this.entries) entry.releaseThumbnail();
  }

  /** Adds files as if the user had picked them; those that are `alreadyUploaded` are only listed. */
  @Method()
  async uploadFiles(files: File[], alreadyUploaded = false): Promise<void> {
    const added = this.add(files);
    if (alreadyUploaded) {
      for (const entry of added) entry.phase = 'uploaded';
      this.uploaded.push(...added.map(({ file }) => file));
    }
    await this.dropzone?.setFiles(this.files, added.length);
  }

  /** Empties the list and aborts running uploads. */
  @Method()
  async clearFiles(): Promise<void> {
    for (const entry of this.entries) this.drop(entry);
    this.updateInternalStates();
    await this.dropzone?.clearFiles();
  }

  /** Returns the uploaded files and no longer counts them as uploaded. Their rows stay. */
  @Method()
  async deleteFiles(): Promise<File[]> {
    const { uploaded } = this;
    this.uploaded = [];
    this.updateInternalStates();
    this.zuvUploadFileBulkRemoved.emit();
    return uploaded;
  }

  @Method()
  async getFiles(): Promise<File[]> {
    return this.files;
  }

  @Method()
  async getNumberOfFilesInProgress(): Promise<number> {
    return this.inProgress;
  }

  @Method()
  async uploadHasError(): Promise<boolean> {
    return this.hasError;
  }

  /** Gives all errors of the file; nothing for a file that is not listed. */
  @Method()
  async addErrorToFile(file: File, key: string, error: UploadError): Promise<Map<string, UploadError> | undefined> {
    const entry = this.entries.find(entry => entry.file === file);
    if (!entry) return undefined;
    entry.addError(key, error);
    this.renderErrors(entry);
    return entry.errors;
  }

  private get files() {
    return this.entries.map(({ file }) => file);
  }

  private get maxNumberOfFilesReached() {
    return this.entries.length >= (this.maxNumberOfFiles ?? Infinity);
  }

  private get maxNumberOfFilesPassed() {
    return this.entries.length > (this.maxNumberOfFiles ?? Infinity);
  }

  private get rows() {
    return Array.from(this.host.shadowRoot!.querySelectorAll('zuv-upload-file'));
  }

  @Watch('error')
  @Watch('maxNumberOfFiles')
  protected updateInternalStates() {
    const hadError = this.hasError;
    this.hasError =
      this.error || this.maxNumberOfFilesPassed || this.entries.some(({ shownErrors }) => shownErrors.length > 0);
    forceUpdate(this);
    if (hadError && !this.hasError) this.zuvUploadAllErrorsCleared.emit();
  }

  /** A file that is listed already is not listed again. */
  private add(files: File[]): UploadEntry[] {
    const keys = new Set(this.entries.map(({ key }) => key));
    const received = Array.from(files, file => new UploadEntry(file));
    const added = received.filter(({ key }) => !keys.has(key) && keys.add(key));
    this.repeated = received.filter(entry => !added.includes(entry)).map(({ file }) => file.name);
    this.entries = [...this.entries, ...added];
    this.updateInternalStates();
    return added;
  }

  private drop(entry: UploadEntry) {
    entry.request?.abort();
    entry.releaseThumbnail();
    this.repeated = [];
    this.entries = this.entries.filter(other => other !== entry);
    this.uploaded = this.uploaded.filter(file => file !== entry.file);
  }

  @Listen('zuvDropzoneChanged')
  protected onDropzoneChanged({ detail }: CustomEvent<{ files: File[] }>) {
    const added = this.add(detail.files);
    // After the zone has added and announced them all, duplicates too.
    queueMicrotask(() => void this.dropzone?.setFiles(this.files, added.length));
  }

  private async onUploadFileLoaded(entry: UploadEntry) {
    if (entry.phase !== 'listed') return;
    // The file input, which had the focus, has gone.
    if (this.maxNumberOfFilesReached) await this.dropzone?.focusInnerContent();
    if (!this.maxNumberOfFilesPassed) await this.processFile(entry);
    else if (!(await this.checkFile(entry))) this.renderErrors(entry);
  }

  /** Always runs all three checks, so that the user sees all errors at once. */
  private async checkFile(entry: UploadEntry): Promise<boolean> {
    const fits = [this.checkSize(entry), this.checkType(entry)];
    const isAccepted = await this.ask(entry, () => this.check(entry.file, entry.addError));
    return isAccepted && fits.every(Boolean);
  }

  private checkSize({ file, addError }: UploadEntry): boolean {
    if (this.maxFileSize == null || file.size <= this.maxFileSize) return true;
    const limit = toByteUnit(this.maxFileSize);
    const [count, unit] = [limit.value, fileSizeUnit(limit.unit, limit.value)];
    const english = `The file is too big. The limit is ${count} ${unit}.`;
    addError('fileTooBig', {
      message: text('UPLOAD.FILE_TOO_BIG.message', english, { count, unit }),
      allowRetry: false,
    });
    return false;
  }

  private checkType({ file, addError }: UploadEntry): boolean {
    const { accept } = this;
    if (fileMatchesAccept(file, accept)) return true;
    const { type } = file;
    const english = `The file type ${type} is not accepted. Choose one of these: ${accept}`;
    const message = text('UPLOAD.FILE_TYPE_ERROR.message', english, { type, accept });
    addError('fileTypeForbidden', { message, allowRetry: false });
    return false;
  }

  /** Runs a rule of the page. A refusal always shows an error, even if the rule gives no reason or throws. */
  private async ask(entry: UploadEntry, rule: () => boolean | Promise<boolean>): Promise<boolean> {
    try {
      if (await rule()) return true;
    } catch (failure) {
      this.logger.error('A check of the page has failed.', failure);
    }
    if (!entry.errors.size) entry.addError('upload', uploadFailed());
    return false;
  }

  private async processFile(entry: UploadEntry) {
    if (!['listed', 'failed'].includes(entry.phase) || !this.entries.includes(entry)) return;
    entry.phase = 'pending';
    this.zuvUploadFileSubmitted.emit(entry.file);
    this.countProgress(1);
    entry.errors.clear();
    entry.shownErrors = [];
    this.updateInternalStates();

    const isSent = (await this.checkFile(entry)) && this.entries.includes(entry);
    if (isSent) await this.send(entry);
    else entry.phase = 'failed';
    this.countProgress(-1);
    if (entry.phase === 'failed') this.renderErrors(entry);
    if (isSent) this.zuvUploadFileLoadingFinished.emit(entry.file);
  }

  private async send(entry: UploadEntry) {
    entry.progress = 'indeterminate';
    forceUpdate(this);
    const shownLongEnough = new Promise(resume => setTimeout(resume, MINIMUM_DISPLAY_TIME));
    const hasSucceeded = this.url === MOCK_SUCCESS || (await this.request(entry));
    if (hasSucceeded && this.entries.includes(entry)) {
      entry.phase = 'sent';
      this.uploaded.push(entry.file);
      forceUpdate(this);
    }
    await shownLongEnough;
    entry.phase = hasSucceeded ? 'uploaded' : 'failed';
    entry.progress = hasSucceeded && 1;
    forceUpdate(this);
  }

  private async request(entry: UploadEntry): Promise<boolean> {
    const { file, addError } = entry;
    const { signal } = (entry.request = new AbortController());
    let response: Response;
    try {
      // A request without an address would go to the page itself, and its response would count as a success.
      if (!this.url) throw new Error('The upload has no "url".');
      const body = new FormData();
      body.append('file', file);
      response = await fetch(this.url, { method: 'POST', ...this.fetchOptions, signal, body });
    } catch (failure) {
      if (signal.aborted) {
        this.zuvUploadFileAborted.emit({ file });
        this.uploadFileAbortedCallback();
      }
      await this.ask(entry, async () => (await this.checkResponse(file, undefined, failure, addError)) && false);
      return false;
    }
    return this.ask(entry, () => this.checkResponse(file, response, undefined, addError));
  }

  private countProgress(step: number) {
    this.inProgress += step;
    this.host.toggleAttribute('zuv-in-progress', this.inProgress > 0);
  }

  private renderErrors(entry: UploadEntry) {
    if (!entry.errors.size || !this.entries.includes(entry)) return;
    entry.shownErrors = [...entry.errors];
    entry.progress = false;
    this.updateInternalStates();
    this.zuvUploadFileErrorGenerated.emit({ file: entry.file, errors: entry.errors });
  }

  private retryFile(entry: UploadEntry) {
    if (this.maxNumberOfFilesPassed) return;
    // The page may have refused a file after it was uploaded.
    if (entry.phase === 'uploaded') entry.phase = 'failed';
    this.uploaded = this.uploaded.filter(file => file !== entry.file);
    this.focusAction(this.rows[this.entries.indexOf(entry)]);
    void this.processFile(entry);
  }

  private async clearFile(entry: UploadEntry) {
    const hadErrors = entry.errors.size > 0;
    await this.removeRow(entry);
    if (!hadErrors) return;
    this.zuvUploadFileCleared.emit({ file: entry.file });
    this.uploadFileClearedCallback();
  }

  private async deleteFile(entry: UploadEntry) {
    await this.removeRow(entry);
    this.zuvUploadFileRemoved.emit({ file: entry.file });
    this.uploadFileRemovedCallback();
  }

  private async removeRow(entry: UploadEntry) {
    const index = this.entries.indexOf(entry);
    this.focusAction(this.rows[index + 1] ?? this.rows[index - 1]);
    this.drop(entry);
    // Files that the limit held back can go now.
    if (!this.maxNumberOfFilesPassed) {
      for (const other of this.entries) if (!other.errors.size) void this.processFile(other);
    }
    this.updateInternalStates();
    await this.dropzone?.removeFile(entry.file);
  }

  /** After the next render, focuses the first button of the row, or without a row the file input. */
  private focusAction(row: Element | undefined) {
    const find = () =>
      row?.querySelector<HTMLElement>('zuv-button:not([hidden])') ?? this.dropzone?.shadowRoot?.querySelector('input');
    requestAnimationFrame(() => setTimeout(() => find()?.focus({ preventScroll: true })));
  }

  private renderFile = (entry: UploadEntry, index: number) => {
    const { disabled } = this;
    const { file, phase, shownErrors } = entry;
    const id = `${this.uploadId}-${index}`;
    const named = { file: file.name };
    const action = { slot: 'action', iconOnly: true, size: 'large', disabled };
    return (
      <zuv-upload-file
        key={this.uploadId + entry.key}
        id={id}
        fileName={file.name}
        fileSize={file.size}
        fileType={file.type}
        noIcon={this.noIcons}
        thumbnailUrl={this.allowThumbnails ? entry.thumbnailUrl : null}
        error={shownErrors.length > 0}
        progress={entry.progress}
        progressMessage={text('UPLOAD.FILE_PROGRESSING.message', 'Uploading...')}
        onZuvUploadFileLoaded={() => this.onUploadFileLoaded(entry)}>
        <zuv-button
          {...action}
          id={`${id}-retry`}
          parentIcon="refresh"
          hidden={!entry.canRetry}
          aria-label={text('UPLOAD.RETRY.a11y', `Retry ${file.name}`, named)}
          tooltipText={text('UPLOAD.RETRY.message', 'Retry')}
          onClick={() => this.retryFile(entry)}></zuv-button>
        <zuv-button
          {...action}
          id={`${id}-delete`}
          parentIcon="delete"
          hidden={phase !== 'uploaded'}
          aria-label={text('UPLOAD.DELETE.a11y', `Delete ${file.name}`, named)}
          tooltipText={text('UPLOAD.DELETE.message', 'Delete')}
          onClick={() => this.deleteFile(entry)}></zuv-button>
        <zuv-button
          {...action}
          id={`${id}-clear`}
          parentIcon="close"
          hidden={phase === 'uploaded'}
          disabled={disabled || phase === 'sent'}
          aria-label={text('UPLOAD.CLEAR.a11y', `Clear ${file.name}`, named)}
          tooltipText={text('UPLOAD.CLEAR.message', 'Clear')}
          onClick={() => this.clearFile(entry)}></zuv-button>
        {shownErrors.map(([key, { message }]) => (
          <zuv-assistive-message key={key} id={`${id}-${key}-error`} type="error">
            {message}
          </zuv-assistive-message>
        ))}
      </zuv-upload-file>
    );
  };

  render() {
    const { maxNumberOfFiles: limit, maxNumberOfFilesPassed } = this;
    return (
      <Host role="group" class={{ 'zuv-has-error': this.hasError }}>
        <div class={{ 'zuv-upload': true, 'zuv-upload-error': this.error || maxNumberOfFilesPassed }}>
          <zuv-dropzone
            largeHeight={this.largeHeight}
            disabled={this.disabled}
            name={this.name}
            icon={this.icon}
            accept={this.accept}
            inputAriaDescribedby={this.inputAriaDescribedby}
            multiple={limit == null || limit > 1}
            readOnly={this.maxNumberOfFilesReached}
            readOnlyMessage={text(
              'UPLOAD.MAX_NUMBER_OF_FILES_REACHED.message',
              'You have added the maximum number of files.',
            )}
            ref={dropzone => (this.dropzone = dropzone)}></zuv-dropzone>
          <slot></slot>
          <div class="zuv-upload-list">{this.entries.map(this.renderFile)}</div>
        </div>
        {maxNumberOfFilesPassed && (
          <zuv-assistive-message class="note" type="error">
            {text('UPLOAD.MAX_NUMBER_OF_FILES_PASSED.message', `Too many files. You can add ${limit}.`, {
              count: limit!,
            })}
          </zuv-assistive-message>
        )}
        {this.repeated.length > 0 && (
          <zuv-assistive-message class="note" type="info" role="alert">
            {text('UPLOAD.ALREADY_LISTED.message', `Already in the list: ${this.repeated.join(', ')}`, {
              files: this.repeated.join(', '),
            })}
          </zuv-assistive-message>
        )}
        <slot name="assistive"></slot>
      </Host>
    );
  }
}
