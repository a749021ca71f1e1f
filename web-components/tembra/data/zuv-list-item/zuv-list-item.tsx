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
import { KeyCode, isElementNode, makeUniqueId, trackComponentUsage } from '../../utils';

/** Controls that take presses themselves. The library's are listed because their native control may render later. */
const CONTROLS =
  'a[href], button, input, select, textarea, zuv-button, zuv-image-button, zuv-switch, [tabindex]:not([tabindex="-1"], .pressable)';
/** ARIA attributes that the row passes on to the button inside. */
const PASSED_ON = ['aria-label', 'aria-labelledby', 'aria-describedby'];
const LIST = 'ul, ol, [role="list"]';

/**
 * A row of a `zuv-list`. Its texts are paragraphs or labels with the classes "zuv-line-primary", "zuv-line-secondary"
 * and "zuv-line-tertiary"; icons, pictures and buttons go into the slots "left" and "right".
 *
 * A row holds a button for keys and screen readers, unless the page puts a control into it. With tabindex="-1" it is only
 * there to be read. Inside an element with the role "list" it is one of its items.
 */
@Component({ tag: 'zuv-list-item', styleUrl: 'zuv-list-item.scss', scoped: true })
export class ZuvListItem {
  private readonly textId = makeUniqueId('list-item');
  /** The key that presses the row is down. */
  private isPressed = false;
  private editCheckbox?: HTMLElement;
  private readonly changes = new MutationObserver(() => this.readContent());

  @Element() private host!: HTMLElement;

  /** The value that the row's check box reports in edit mode. */
  @Prop() value?: any;
  /** Highlights the row. */
  @Prop({ reflect: true, mutable: true }) checked?: boolean;
  @Prop({ reflect: true, mutable: true }) disabled = false;
  /** The row whose details are shown elsewhere on the page. */
  @Prop({ reflect: true, mutable: true }) selected = false;
  /** A line below the row. */
  @Prop({ mutable: true }) hasDivider = false;
  /** The texts stand side by side. */
  @Prop({ mutable: true }) isInline = false;
  @Prop() lowEmphasis = false;
  /** A check box takes the place of what is in the slot "left"; it reports with `zuvCheckboxChanged`. */
  @Prop({ mutable: true }) editMode = false;
  /** Id of the check box. */
  @Prop() editModeId?: string;
  /** Id of the element that labels the check box, in place of the row's text. */
  @Prop() editModeLabelledby?: string;
  /** Id for the row's text, so that a control in the row can be labelled by it. */
  @Prop() primaryId?: string;

  @State() private editChecked = false;
  /** The row itself can't be pressed: it holds a control, or the page says so. */
  @State() private isStatic = false;
  @State() private passedOn: Record<string, string> = {};
  /** The slot "right" holds nothing but icons. */
  @State() private endsInIcon = false;
  /** What stands before the text: "avatar" and "thumbnail" make the row higher. */
  @State() private picture?: 'avatar' | 'thumbnail';

  /** The row was tapped, or pressed by key; not sent for a control inside it. */
  @Event() zuvListItemClicked!: EventEmitter<void>;
  @Event() zuvListItemwillLoad!: EventEmitter<void>;
  @Event() zuvListItemLoaded!: EventEmitter<void>;

  connectedCallback() {
    this.readContent();
    this.changes.observe(this.host, {
      childList: true,
      subtree: true,
      attributeFilter: ['tabindex', ...PASSED_ON],
    });
  }

  disconnectedCallback() {
    this.changes.disconnect();
  }

  componentWillLoad() {
    this.followChecked();
    this.zuvListItemwillLoad.emit();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvListItemLoaded.emit();
  }

  @Watch('checked')
  protected followChecked() {
    this.editChecked = !!this.checked;
  }

  /** Shows or hides the check box, checked or not. */
  @Method()
  async updateEdit(editMode: boolean, checked = this.editChecked): Promise<void> {
    this.editMode = editMode;
    this.editChecked = checked;
  }

  @Method()
  async updateDisabled(disabled: boolean): Promise<void> {
    this.disabled = disabled;
  }

  @Method()
  async updateSelected(selected: boolean): Promise<void> {
    this.selected = selected;
  }

  @Method()
  async updateChecked(checked: boolean): Promise<void> {
    this.checked = checked;
  }

  @Method()
  async updateInline(isInline: boolean): Promise<void> {
    this.isInline = isInline;
  }

  @Method()
  async updateDivider(hasDivider: boolean): Promise<void> {
    this.hasDivider = hasDivider;
  }

  /** Runs before the page's listeners: a disabled row must not send them clicks. Controls inside it still work. */
  @Listen('click', { capture: true })
  @Listen('dblclick', { capture: true })
  protected silenceDisabled(event: MouseEvent) {
    if (this.disabled && !this.isForControl(event)) event.stopImmediatePropagation();
  }

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    if (this.disabled || this.isForControl(event)) return;
    if (this.editMode) this.editCheckbox?.click();
    this.zuvListItemClicked.emit();
  }

  private startPress = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || !isPressKey(event)) return;
    event.preventDefault(); // Space would scroll the page.
    this.isPressed = true;
  };

  /** Only if the key went down here: the keyup of a key that closed a dialog can arrive at the row focused before. */
  private press = (event: KeyboardEvent) => {
    if (!this.isPressed || !isPressKey(event)) return;
    this.isPressed = false;
    this.host.click();
  };

  private endPress = () => (this.isPressed = false);

  private isForControl(event: Event): boolean {
    const path = event.composedPath();
    return path
      .slice(0, Math.max(path.indexOf(this.host), 0))
      .some(target => isElementNode(target) && target.matches(CONTROLS));
  }

  private readContent() {
    const { host } = this;
    this.isStatic = host.getAttribute('tabindex') === '-1' || !!host.querySelector(CONTROLS);
    this.endsInIcon = !host.querySelector('[slot="right"]:not(zuv-icon)');
    this.picture = host.querySelector('zuv-avatar[slot="left"]')
      ? 'avatar'
      : host.querySelector('zuv-thumbnail[slot="left"]')
        ? 'thumbnail'
        : undefined;
    if (this.isStatic) return;
    for (const name of PASSED_ON.filter(attribute => host.hasAttribute(attribute))) {
      this.passedOn = { ...this.passedOn, [name]: host.getAttribute(name)! };
      host.removeAttribute(name);
    }
  }

  private get isInList() {
    return !!this.host.parentElement?.closest(`${LIST}, li, [role="listitem"]`)?.matches(LIST);
  }

  private get buttonAttributes() {
    const { passedOn, disabled, selected, checked, host } = this;
    const isRoving = !!host.closest('zuv-list')?.rovingTabindex;
    return {
      ...passedOn,
      role: 'button',
      tabindex: disabled ? undefined : isRoving ? '-1' : '0',
      'aria-disabled': disabled ? 'true' : undefined,
      'aria-current': selected ? 'true' : undefined,
      'aria-pressed': checked === undefined ? undefined : String(checked),
      onKeyDown: this.startPress,
      onKeyUp: this.press,
      onBlur: this.endPress,
    };
  }

  private renderEditCheckbox() {
    return (
      <div class="edit-checkbox">
        <zuv-checkbox
          id={this.editModeId}
          aria-labelledby={this.editModeLabelledby ?? this.primaryId ?? this.textId}
          value={this.value}
          checked={this.editChecked}
          disabled={this.disabled}
          onZuvCheckboxChanged={({ detail }) => (this.editChecked = detail.checked === true)}
          ref={checkbox => (this.editCheckbox = checkbox)}></zuv-checkbox>
      </div>
    );
  }

  render() {
    const { disabled, selected, checked, hasDivider, isInline, lowEmphasis, editMode, picture, isStatic, endsInIcon } =
      this;
    return (
      <Host
        role={this.isInList ? 'listitem' : undefined}
        class={{
          'zuv-disabled': disabled,
          'zuv-selected': selected,
          'zuv-checked': !!checked,
          'zuv-divider': hasDivider,
          'zuv-inline': isInline,
          'zuv-low-emphasis': lowEmphasis,
          'zuv-edit-mode': editMode,
          'zuv-static': isStatic,
          'zuv-ends-in-icon': endsInIcon,
          'zuv-avatar-item': picture === 'avatar',
          'zuv-thumbnail-item': picture === 'thumbnail',
        }}>
        <div class={{ 'item-container': true, pressable: !isStatic }} {...(!isStatic && this.buttonAttributes)}>
          <div class="checked-highlight"></div>
          <div class="content-container">
            <div class="bottom-divider"></div>
            <div class="left">
              <slot name="left"></slot>
            </div>
            {editMode && this.renderEditCheckbox()}
            <div class="text-content">
              <div class="text" id={this.primaryId ?? this.textId}>
                <slot></slot>
              </div>
            </div>
            <div class="right">
              <slot name="right"></slot>
            </div>
          </div>
        </div>
      </Host>
    );
  }
}

function isPressKey({ keyCode }: KeyboardEvent): boolean {
  return keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE;
}
