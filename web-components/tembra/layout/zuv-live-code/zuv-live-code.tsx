import { Component, Element, Event, type EventEmitter, Host, Method, Prop, Watch, h } from '@stencil/core';
import Split from 'split.js';
import { debounce, designSystemVersion, tembraConfig, trackComponentUsage } from '../../utils';
import { type LiveContent, fromDrovaneData, toDrovaneData } from './drovane-data';
import { CodeEditor, type Language } from './editors';
import { type LivePackage, packageComments, previewDocument } from './preview';

const EDITORS: [keyof LiveContent, Language][] = [
  ['liveHtml', 'HTML'],
  ['liveCss', 'CSS'],
  ['liveJs', 'JS'],
];

/** Drovane: three editors above a preview in which their texts run with the library's elements, fonts and tokens. */
@Component({ tag: 'zuv-live-code', styleUrl: 'zuv-live-code.scss', shadow: true })
export class ZuvLiveCode {
  @Element() private host!: HTMLElement;

  /** Milliseconds without a change before the preview is rebuilt. Read once, before the first render. */
  @Prop() debounceTime = 300;
  @Prop() hideEditors = false;
  @Prop() isDark = false;
  /** The version whose files the preview loads from the content delivery. */
  @Prop() tembraVersion: string = designSystemVersion;
  /** The folder of the elements' scripts, in place of the version's. */
  @Prop() tembraComponentsPath?: string;
  /** The folder of the two token style sheets, in place of the version's. */
  @Prop() tembraTokensPath?: string;
  /** The folder of the two font style sheets, in place of the version's. */
  @Prop() tembraFontsPath?: string;
  /** Modules that the preview imports. A new list replaces the script editor's text. */
  @Prop() packages?: LivePackage[];
  @Prop({ mutable: true }) liveHtml = '';
  @Prop({ mutable: true }) liveCss = '';
  @Prop({ mutable: true }) liveJs = '';
  /** The preview's body gets the padding of `--padded-iframe-body`. */
  @Prop() paddedLiveContent = false;

  /** The preview has been rebuilt with these texts. */
  @Event() zuvLiveContentUpdated!: EventEmitter<LiveContent>;

  private readonly editors = new Map<keyof LiveContent, CodeEditor>();
  private update!: () => void;
  private editorRow!: HTMLElement;
  private previewContainer!: HTMLElement;
  private frame!: HTMLIFrameElement;

  componentWillLoad() {
    this.update = debounce(() => this.updatePreview(), this.debounceTime);
    this.liveJs = packageComments(this.packages) + (this.liveJs ?? '');
  }

  componentDidLoad() {
    const areas = this.editorRow.querySelectorAll<HTMLElement>('.code-editor');
    for (const [index, [name, language]] of EDITORS.entries()) {
      const onUpdate = (text: string) => {
        this[name] = text;
        this.update();
      };
      this.editors.set(
        name,
        new CodeEditor({ area: areas[index], language, text: this[name] ?? '', isDark: this.isDark, onUpdate }),
      );
    }
    Split(
      Array.from(areas, area => area.parentElement!),
      { minSize: 0 },
    );
    Split([this.editorRow, this.previewContainer], { direction: 'vertical', minSize: 0 });
    this.padPreview();
    // Hidden editors report nothing.
    this.update();
    trackComponentUsage(this.host);
  }

  /** The three texts as one, for `importDrovaneData`. */
  @Method()
  async getDrovaneData(): Promise<string> {
    return toDrovaneData(this.content, `${tembraConfig.get('contentDeliveryUrl') || location.origin}/live`);
  }

  /** Rejects with a `TypeError`, and changes nothing, if the text isn't an export. */
  @Method()
  async importDrovaneData(data: string): Promise<void> {
    Object.assign(this, fromDrovaneData(data));
  }

  @Watch('liveHtml')
  @Watch('liveCss')
  @Watch('liveJs')
  protected takeText(text: string | undefined, _before: unknown, name: string) {
    this.editors.get(name as keyof LiveContent)?.setText(text ?? '');
  }

  @Watch('packages')
  protected takePackages() {
    if (this.editors.size) this.liveJs = packageComments(this.packages);
  }

  @Watch('isDark')
  protected swapTheme() {
    for (const editor of this.editors.values()) editor.setDark(this.isDark);
  }

  @Watch('paddedLiveContent')
  protected padPreview() {
    const body = this.frame?.contentDocument?.body;
    if (!body) return;
    const style = getComputedStyle(this.host);
    body.style.transition = style.getPropertyValue('--iframe-body-padding-transition');
    body.style.padding = this.paddedLiveContent ? style.getPropertyValue('--padded-iframe-body') : '0';
  }

  private get content(): LiveContent {
    const [liveHtml, liveCss, liveJs] = EDITORS.map(([name]) => this.editors.get(name)?.text ?? this[name] ?? '');
    return { liveHtml, liveCss, liveJs };
  }

  private updatePreview() {
    const { content } = this;
    const place = {
      base: `${tembraConfig.get('contentDeliveryUrl') ?? ''}/kzr-cdn/tembra/v${this.tembraVersion}`,
      components: this.tembraComponentsPath,
      tokens: this.tembraTokensPath,
      fonts: this.tembraFontsPath,
    };
    const preview = this.frame.contentDocument;
    preview?.open();
    preview?.write(previewDocument(content, place, this.packages));
    preview?.close();
    // The body only exists once the style sheets before it have loaded.
    this.frame.contentDocument?.addEventListener('DOMContentLoaded', () => this.padPreview());
    this.padPreview();
    this.zuvLiveContentUpdated.emit(content);
  }

  render() {
    return (
      <Host class={{ 'zuv-drovane': true, 'zuv-drovane-is-dark': this.isDark }}>
        <div id="live-code-container" class={{ 'without-editors': this.hideEditors }}>
          <div id="editors-group" ref={element => (this.editorRow = element!)}>
            {EDITORS.map(([, language]) => (
              <div class="code-editor-container">
                <div class="code-editor-label">{language}</div>
                <div class="code-editor"></div>
              </div>
            ))}
          </div>
          <div id="live-content-container" ref={element => (this.previewContainer = element!)}>
            <iframe id="live-content" title="Drovane live editor" ref={element => (this.frame = element!)}></iframe>
          </div>
        </div>
      </Host>
    );
  }
}
