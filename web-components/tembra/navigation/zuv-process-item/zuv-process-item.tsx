/*
 * Draws one step as a tab and holds its state: choosable, selected, in progress, completed. A
 * click is only reported, unless the step heads a group in a non-linear process; then it toggles
 * the expansion content right behind it. The methods change the state, and those that change the
 * status finish with an event. Sub-steps of a non-linear process also write their combined state
 * into the step in front of their group, so the flags of such a header are results and get
 * overwritten.
 */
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
import { trackComponentUsage } from '../../utils';
import { expansionAround, isExpansion, isStep, stepsIn } from '../zuv-process/steps';

/** One step of a `zuv-process`. An element in the slot "label" takes the place of the label. */
@Component({ tag: 'zuv-process-item', styleUrl: 'zuv-process-item.scss', scoped: true })
export class ZuvProcessItem {
  @Element() private host!: HTMLElement;

  /** Shown in the marker, and reported when the step is selected. */
  @Prop() step = '';
  @Prop() label = '';
  /** Shown in the marker in place of `step`. */
  @Prop() icon?: string;
  /**
   * In a non-linear process this also decides whether the step looks for a group around it and
   * updates that group's header.
   */
  @Prop() isSubStep = false;
  @Prop({ mutable: true }) isSelected = false;
  /** The user may choose the step. */
  @Prop({ mutable: true }) isActive = false;
  /** No line leads on from the step. */
  @Prop() isFinal = false;
  /** The last step that the user has reached. */
  @Prop() farthest = false;
  @Prop({ mutable: true }) isInProgress = false;
  @Prop({ mutable: true }) isCompleted = false;
  /** Set by the process. */
  @Prop() isNonLinear = false;

  @State() private isExpanded = false;

  @Event() zuvProcessItemLoaded!: EventEmitter<void>;
  /** The user has chosen the step. */
  @Event() zuvProcessItemClicked!: EventEmitter<void>;
  @Event() zuvProcessItemStatusChanged!: EventEmitter<void>;

  componentWillLoad() {
    // Takes over the state that the content starts with; `followContent` handles the changes after
    // that.
    this.isExpanded = this.content?.hasAttribute('open') || !!this.content?.open;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.zuvProcessItemLoaded.emit();
  }

  @Method()
  async completeItem(): Promise<void> {
    this.isCompleted = true;
    this.statusChanged();
  }

  @Method()
  async setItemInProgress(): Promise<void> {
    // Set before the call, so that whoever receives the single status event finds the step active,
    // not completed and in progress.
    this.isInProgress = true;
    await this.incompleteItem();
  }

  /** Opens the step again. */
  @Method()
  async incompleteItem(): Promise<void> {
    this.isActive = true;
    this.isCompleted = false;
    this.statusChanged();
  }

  /** Flips `isSelected`. A selected sub-step of a non-linear process opens its group. */
  @Method()
  async selectItem(): Promise<void> {
    // Being a toggle, a second call takes the selection back, so a caller must know the present
    // state.
    this.isSelected = !this.isSelected;
    // `isSelected` has no watcher, unlike the two status flags, so the header must be updated by
    // hand.
    this.updateHeader();
    const group = this.group;
    if (this.isSelected && group && !(await group.isOpen())) await group.expand();
  }

  @Method()
  async resetItem(): Promise<void> {
    // After a reset, a step of a non-linear process can be chosen at once, while a linear one
    // stays locked until something sets it active again.
    this.isActive = this.isNonLinear;
    this.isCompleted = this.isInProgress = this.isSelected = false;
    this.statusChanged();
  }

  @Method()
  async isComplete(): Promise<boolean> {
    return this.isCompleted;
  }

  @Method()
  async isActivated(): Promise<boolean> {
    return this.isActive;
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('click')
  protected onClick() {
    if (!this.isActive) return;
    // A group header opens or closes its content and sends no click event. For other steps the
    // event is all that happens: the step doesn't select itself, and one that is already selected
    // stays silent.
    if (this.isGroupHeader) void this.content!.toggle();
    else if (!this.isSelected) this.zuvProcessItemClicked.emit();
  }

  /** The content is a sibling of the step, so its events don't bubble through the step. */
  @Listen('zuvExpansionContentIsExpanding', { target: 'document' })
  @Listen('zuvExpansionContentIsCollapsing', { target: 'document' })
  protected followContent({ target, type }: CustomEvent<void>) {
    // Expansions anywhere in the document arrive here, so those that don't belong to this step are
    // dropped.
    if (target === this.content) this.isExpanded = type === 'zuvExpansionContentIsExpanding';
  }

  /**
   * Looked up anew on each use. Only the very next sibling counts, so an element placed between
   * the step and its expansion separates them.
   */
  private get content() {
    const next = this.host.nextElementSibling;
    return isExpansion(next) ? next : undefined;
  }

  private get hasOwnLabel(): boolean {
    return this.host.querySelector('[slot="label"]') !== null;
  }

  private get isGroupHeader(): boolean {
    return this.isNonLinear && !!this.content;
  }

  /** Only the sub-steps of a non-linear process form a group. */
  private get group() {
    return this.isNonLinear && this.isSubStep ? expansionAround(this.host) : undefined;
  }

  /**
   * Updates the header before the event goes out, so listeners already see the group's new state.
   */
  private statusChanged() {
    this.updateHeader();
    this.zuvProcessItemStatusChanged.emit();
  }

  /** A group's header shows the combined state of its sub-steps. */
  @Watch('isNonLinear')
  @Watch('isCompleted')
  @Watch('isInProgress')
  protected updateHeader() {
    const { group } = this;
    const header = group?.previousElementSibling;
    if (!group || !isStep(header)) return;
    // Of three sub-steps with one completed and none in progress, `every` fails and `some` holds,
    // so the header is in progress; once all three are completed, it is completed and no longer in
    // progress. `isCompleted` must be assigned first because the last line reads it.
    const steps = stepsIn(group);
    header.isSelected = steps.some(step => step.isSelected);
    header.isCompleted = steps.every(step => step.isCompleted);
    header.isInProgress = !header.isCompleted && steps.some(step => step.isInProgress || step.isCompleted);
  }

  private getLinearProcessContent() {
    const { isActive } = this;
    return (
      <div class={{ 'step-container': true, 'is-active': isActive }}>
        <div class="top-connector-line"></div>
        <zuv-step-button class="step-button" isCompleted={this.isCompleted} isActive={isActive} disabled={!isActive}>
          {this.icon ? <zuv-icon name={this.icon} size="s"></zuv-icon> : this.step}
        </zuv-step-button>
        <div class="bottom-connector-container">
          <div class="bottom-connector-line"></div>
        </div>
      </div>
    );
  }

  /**
   * Completed is tested before in progress because completing a step leaves `isInProgress` set.
   * Neither `step` nor `icon` appears in this marker.
   */
  private getNonLinearProcessContent() {
    const isStarted = this.isCompleted || this.isInProgress;
    return (
      <div class="step-container">
        {isStarted ? (
          <zuv-icon
            class="status-icon"
            name={this.isCompleted ? 'status-finished' : 'status-pending'}
            color="success"></zuv-icon>
        ) : (
          <span class="status-icon zuv-process-item-icon-not-started"></span>
        )}
      </div>
    );
  }

  private renderLabel() {
    // With an element in the slot, the expansion arrow is left out too, and the host gets no
    // `aria-label`, so the slotted content names the tab.
    if (this.hasOwnLabel) return <slot name="label"></slot>;
    return [
      <zuv-label class="process-label">{this.label}</zuv-label>,
      this.isGroupHeader && (
        <zuv-icon
          class={{ 'zuv-process-expansion-icon': true, 'zuv-process-expanded': this.isExpanded }}
          size="s"
          name="expand-more"></zuv-icon>
      ),
    ];
  }

  render() {
    const { isActive, isGroupHeader } = this;
    // A step that follows neither another step nor an expansion starts a run. This is read only
    // while rendering, so a change among the siblings shows at the next render.
    const before = this.host.previousElementSibling;
    return (
      <Host
        role="tab"
        aria-label={this.hasOwnLabel ? undefined : this.label || this.step}
        aria-selected={String(this.isSelected)}
        aria-disabled={isActive ? undefined : 'true'}
        aria-expanded={isGroupHeader ? String(this.isExpanded) : undefined}
        tabindex={isActive ? 0 : -1}
        class={{
          'zuv-is-active': isActive,
          'zuv-is-final': this.isFinal,
          'zuv-is-completed': this.isCompleted,
          'zuv-is-selected': this.isSelected,
          'zuv-is-sub-step': this.isSubStep,
          'zuv-is-non-linear': this.isNonLinear,
          'zuv-farthest': this.farthest,
          'zuv-expandable-process-item': isGroupHeader,
          'zuv-starts-run': !isStep(before) && !isExpansion(before),
        }}>
        {this.isNonLinear ? this.getNonLinearProcessContent() : this.getLinearProcessContent()}
        <div class="slot-container">{this.renderLabel()}</div>
      </Host>
    );
  }
}
