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
  h,
} from '@stencil/core';
import {
  type ComponentTextOptions,
  applyFocusVisible,
  renderLiveRegion,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';

/** "welcoming" while files are dragged elsewhere in the window. */
type DragStatus = 'default' | 'welcoming' | 'active';

const text = (key: string, english: string, options?: ComponentTextOptions) =>
  translateComponentText(tembraConfig.get('_t'), key, english, options);
const carriesFiles = ({ dataTransfer }: DragEvent) => !!dataTransfer?.types.includes('Files');

/** An area on which files are dropped, or from which the file chooser opens. */
@Component({ tag: 'zuv-dropzone', styleUrl: 'zuv-dropzone.scss', shadow: true })
export class ZuvDropzone {
  private input?: HTMLInputElement;
  private content?: HTMLElement;
  /** The page's own minimum size, while the area holds the size that it had. */
  private savedSize?: { minWidth: string; minHeight: string };
  /** Counted, because a drag enters each element before it leaves the previous one. */
  private entered = { window: 0, zone: 0 };

  @Element() private host!: HTMLElement;

  @Prop() icon = 'upload';
  @Prop() disabled = false;
  /** Accepts no more files, and shows `readOnlyMessage` as the reason. */
  @Prop() readOnly = false;
  @Prop() readOnlyMessage?: string;
  @Prop() name = 'file';
  /** Same as for a native file input. */
  @Prop() accept?: string;
  @Prop() multiple = false;
  @Prop() largeHeight = false;
  @Prop() inputAriaDescribedby?: string;

  @State() private status: DragStatus = 'default';
  @State() private files: File[] = [];
  @State() private announcement = '';

  /** Files were picked or dropped. */
  @Event() zuvDropzoneChanged!: EventEmitter<{ files: File[] }>;
  /** Sent once for each file, after all of them were added to the list. */
  @Event() zuvDropzoneFileAdded!: EventEmitter<{ file: File }>;

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
  }

  /** Keeps the size of the area: the shorter text while dragging must not shrink it away from under the pointer. */
  @Watch('status')
  protected holdSize(status: DragStatus) {
    const { style } = this.host;
    if (status === 'active') {
      const { width, height } = this.host.getBoundingClientRect();
      this.savedSize = { minWidth: style.minWidth, minHeight: style.minHeight };
      Object.assign(style, { minWidth: `${width}px`, minHeight: `${height}px` });
    } else {
      Object.assign(style, this.savedSize);
      this.savedSize = undefined;
    }
  }

  @Method()
  async getFiles(): Promise<File[]> {
    return [...this.files];
  }

  /** The last `added` files are announced as new, and no others. */
  @Method()
  async setFiles(files: File[], added = 0): Promise<void> {
    this.files = [...files];
    if (added) this.announce(files.slice(-added));
    else this.announcement = '';
  }

  @Method()
  async clearFiles(): Promise<void> {
    this.files = [];
    this.announcement = text('DROPZONE.FILES_CLEARED.message', 'Files cleared');
  }

  @Method()
  async removeFile(file: File): Promise<void> {
    this.files = this.files.filter(other => other !== file);
    this.announcement = '';
  }

  @Method()
  async focusInnerContent(): Promise<void> {
    this.content?.focus();
  }

  private get isOpen() {
    return !this.disabled && !this.readOnly;
  }

  private count(event: DragEvent, place: 'window' | 'zone', step: number) {
    if (!carriesFiles(event)) return;
    this.entered[place] = Math.max(0, this.entered[place] + step);
    if (!this.isOpen) this.status = 'default';
    else this.status = this.entered.zone ? 'active' : this.entered.window ? 'welcoming' : 'default';
  }

  @Listen('dragenter', { target: 'window', passive: true })
  protected onWindowDragEnter(event: DragEvent) {
    this.count(event, 'window', 1);
  }

  @Listen('dragleave', { target: 'window', passive: true })
  protected onWindowDragLeave(event: DragEvent) {
    this.count(event, 'window', -1);
  }

  @Listen('dragenter', { passive: true, capture: true })
  protected onDragEnter(event: DragEvent) {
    this.count(event, 'zone', 1);
  }

  @Listen('dragleave', { passive: true, capture: true })
  protected onDragLeave(event: DragEvent) {
    this.count(event, 'zone', -1);
  }

  @Listen('dragend', { target: 'window', passive: true })
  protected onWindowDragEnd() {
    this.entered = { window: 0, zone: 0 };
    this.status = 'default';
  }

  /** By default, the web view would leave the app and open a file that is dropped beside the area. */
  @Listen('dragover', { target: 'window', passive: false })
  protected onWindowDragOver(event: DragEvent) {
    if (carriesFiles(event)) event.preventDefault();
  }

  @Listen('drop', { target: 'window', passive: false })
  protected onWindowDrop(event: DragEvent) {
    this.onWindowDragOver(event);
    this.onWindowDragEnd();
  }

  @Listen('drop', { passive: false })
  protected onDrop(event: DragEvent) {
    event.preventDefault();
    this.handleFiles(event.dataTransfer?.files);
  }

  @Listen('click')
  protected onClick(event: MouseEvent) {
    if (this.isOpen && !event.composedPath().includes(this.input!)) this.input?.click();
  }

  private handleFiles(received: FileList | null | undefined) {
    const files = Array.from(received ?? []);
    if (!this.isOpen || !files.length) return;
    this.zuvDropzoneChanged.emit({ files });
    this.files = [...this.files, ...files];
    for (const file of files) this.zuvDropzoneFileAdded.emit({ file });
    this.announce(files);
    // So that the same file can be picked again.
    this.input!.value = '';
  }

  private announce({ length: count, 0: { name } }: File[]) {
    this.announcement =
      count === 1
        ? text('DROPZONE.FILE_ADDED.message', `${name} added`, { file: name })
        : text('DROPZONE.FILES_ADDED.message', `${count} files added`, { count });
  }

  private renderInvitation() {
    if (this.readOnly) return this.readOnlyMessage;
    if (this.status === 'active') return text('DROPZONE.DROP_FILES.message', 'Drop files here');
    return [
      `${text('DROPZONE.DRAG_AND_DROP.message', 'Drag and drop files here or')} `,
      <span class="zuv-dropzone-label">{text('DROPZONE.BROWSE_FILES.message', 'browse files')}</span>,
    ];
  }

  render() {
    const { disabled, readOnly, status } = this;
    const state =
      (disabled && text('DROPZONE.DISABLED.message', 'Disabled')) ||
      (readOnly && text('DROPZONE.READ_ONLY.message', 'Read-only')) ||
      undefined;
    return (
      <Host
        aria-disabled={disabled ? 'true' : undefined}
        class={{
          'zuv-dropzone-height-large': this.largeHeight,
          'zuv-dropzone-disabled': disabled,
          'zuv-dropzone-readonly': readOnly,
          'zuv-dropzone-active': status === 'active',
          'zuv-dropzone-welcoming': status === 'welcoming',
        }}>
        <input
          type="file"
          name={this.name}
          accept={this.accept}
          multiple={this.multiple}
          disabled={disabled}
          aria-label={text('DROPZONE.BROWSE_FILES.a11y', 'Browse files', { count: this.files.length })}
          aria-describedby={this.inputAriaDescribedby}
          onChange={() => this.handleFiles(this.input!.files)}
          ref={input => (this.input = input)}
        />
        <div class="zuv-dropzone-inner">
          <zuv-icon
            name={readOnly ? 'lock' : this.icon}
            iconAriaLabel={state}
            aria-hidden={state ? undefined : 'true'}></zuv-icon>
          <div class="zuv-dropzone-content" tabindex="-1" ref={content => (this.content = content)}>
            {this.renderInvitation()}
          </div>
        </div>
        {renderLiveRegion({ class: 'announcement' }, this.announcement)}
      </Host>
    );
  }
}
