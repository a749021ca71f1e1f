/*
 * Draws one file row: an icon or thumbnail, the name, the size or a progress message, a progress
 * bar, and slots for buttons and messages. Props drive it, while its own state covers what lags
 * behind them: a bar that is still closing, an image that is still loading. A change of `progress`
 * runs through `followProgress`, which opens the bar and, at 1, starts the timer that leads to its
 * collapse.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';
import { formatFileSize } from '../file-size';

/** How long a full bar stays visible before it collapses, in ms. */
const FULL_BAR_TIME = 500;

/** A file in a list. Buttons go into the slot "action", messages into the element itself. */
@Component({ tag: 'zuv-upload-file', styleUrl: 'zuv-upload-file.scss', shadow: true })
export class ZuvUploadFile {
  private bar?: HTMLZuvProgressMinimalElement;
  private collapseTimer?: ReturnType<typeof setTimeout>;

  @Element() private host!: HTMLElement;

  @Prop() fileName = '';
  /** In bytes. */
  @Prop() fileSize?: number;
  /** The MIME type. */
  @Prop() fileType = '';
  @Prop() thumbnailUrl?: string | null;
  @Prop() noIcon = false;
  @Prop() disabled = false;
  @Prop() error = false;
  /** No bar, a running bar, or how much is done: 1 for all. */
  @Prop() progress: false | 'indeterminate' | number = false;
  @Prop() progressMessage?: string;

  @State() private showProgress = false;
  /**
   * False until the image reports that it has loaded, so the icon fills the gap, and false again
   * after an image error.
   */
  @State() private showThumbnail = false;
  @State() private focusWithin = false;

  /** The row has been drawn; carries the row. */
  @Event() zuvUploadFileLoaded!: EventEmitter<HTMLElement>;

  componentWillLoad() {
    // Stencil does not call a watcher for the initial value, so a row created with progress
    // already set would start without a bar.
    this.followProgress();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvUploadFileLoaded.emit(this.host);
  }

  @Watch('progress')
  protected followProgress() {
    // Otherwise a progress that restarts within 500 ms of a full bar would have its bar collapsed
    // by the old timer.
    clearTimeout(this.collapseTimer);
    this.showProgress = this.progress !== false;
    // A full bar stays until its collapse animation ends, when the handler in `render` sets
    // `showProgress` to false. Setting `progress` to false removes it at once.
    if (this.isDone) this.collapseTimer = setTimeout(() => void this.bar?.collapse(), FULL_BAR_TIME);
  }

  private get isDone() {
    return typeof this.progress === 'number' && this.progress >= 1;
  }

  @Listen('focusin')
  protected onFocusIn() {
    this.focusWithin = true;
  }

  @Listen('focusout')
  protected onFocusOut() {
    this.focusWithin = false;
  }

  @Listen('zuvImgDidLoad')
  protected onImgLoad() {
    this.showThumbnail = true;
  }

  @Listen('zuvError')
  protected onImgError() {
    this.showThumbnail = false;
  }

  private renderPicture() {
    // Both elements are rendered and only swap classes, because the load event has to come from
    // the image itself. Without a URL the icon shows, even if an earlier image had loaded.
    const isShown = !!this.thumbnailUrl && this.showThumbnail;
    return [
      <zuv-icon
        class={{ 'zuv-upload-file-icon': true, 'zuv-show': !isShown, 'zuv-hide': isShown }}
        name={this.fileType.startsWith('image') ? 'camera' : 'document'}
        aria-hidden="true"></zuv-icon>,
      this.thumbnailUrl && (
        <zuv-img
          class={{ 'zuv-upload-file-thumbnail': true, 'zuv-show': isShown, 'zuv-hide': !isShown }}
          src={this.thumbnailUrl}
          alt=""></zuv-img>
      ),
    ];
  }

  render() {
    const { progress, progressMessage, fileSize, showProgress } = this;
    // A size of 0 is still formatted; only an undefined one gives an empty text.
    const size = fileSize === undefined ? '' : formatFileSize(fileSize);
    return (
      <Host
        class={{
          'zuv-no-icon': this.noIcon,
          'zuv-upload-file-processing': showProgress,
          'zuv-upload-file-error': this.error,
          'zuv-upload-file-disabled': this.disabled,
          'zuv-focus-within': this.focusWithin,
        }}>
        {!this.noIcon && this.renderPicture()}
        <div class="zuv-upload-file-content">
          <div class="zuv-upload-file-filename">{this.fileName}</div>
          <div class="zuv-upload-file-size">{(showProgress && !this.isDone && progressMessage) || size}</div>
          {showProgress && (
            <zuv-progress-minimal
              class="zuv-upload-file-progress"
              description={progressMessage ?? this.fileName}
              value={typeof progress === 'number' ? progress : undefined}
              onZuvCollapseAnimationEnd={() => (this.showProgress = false)}
              ref={bar => (this.bar = bar)}></zuv-progress-minimal>
          )}
        </div>
        <div class="zuv-upload-file-actions">
          <slot name="action"></slot>
        </div>
        <div class="zuv-upload-file-assistive">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
