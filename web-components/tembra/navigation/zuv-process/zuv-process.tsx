import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { KeyCode, applyFocusVisible, trackComponentUsage } from '../../utils';
import { type Step, countedSteps, endsItsRun, expansionAround, isExpansion, isHidden, isStep, stepsIn } from './steps';

/**
 * A column of `zuv-process-item` steps. A `zuv-label` begins a section; a `zuv-expansion-content` right after a step holds
 * its sub-steps.
 */
@Component({ tag: 'zuv-process', styleUrl: 'zuv-process.scss', scoped: true })
export class ZuvProcess {
  @Element() private host!: HTMLElement;

  /** The steps can be taken in any order, and a step with sub-steps only heads them. */
  @Prop() isNonLinear = false;
  /** A line between the process and the content beside it. */
  @Prop() hasDivider = false;

  @Event() zuvProcessItemSelected!: EventEmitter<{ step: string }>;
  @Event() zuvProcessLoaded!: EventEmitter<void>;

  private items: Step[] = [];
  private currentItem?: Step;
  private currentFinalItem?: Step;
  private isLoaded = false;

  componentDidLoad() {
    applyFocusVisible(document, true);
    trackComponentUsage(this.host);
    // A `zuv-process-menu` around it then sets the mode.
    this.zuvProcessLoaded.emit();
    this.isLoaded = true;
    this.handleItemLoad();
  }

  /** Completes the current step and lets the user reach the next; the selection stays. */
  @Method()
  async setCurrentItemComplete(): Promise<void> {
    if (!this.currentItem) return;
    this.getProcessItems();
    const following = this.followingItem;
    await this.currentItem.completeItem();
    if (following) following.isActive = true;
  }

  @Method()
  async setCurrentItemInProgress(): Promise<void> {
    await this.currentItem?.setItemInProgress();
  }

  @Method()
  async resetCurrentItem(): Promise<void> {
    await this.currentItem?.resetItem();
  }

  /** Goes to the next step; in a linear process only if the current one is completed. */
  @Method()
  async next(): Promise<void> {
    const current = this.currentItem;
    if (!current) return;
    if (!current.isSelected) {
      // The steps from the current one on may have been reset.
      const reachable = current.isActive ? current : this.items.filter(item => item.isActive).at(-1);
      return reachable && this.changeSelectedItem(reachable);
    }
    this.getProcessItems();
    current.farthest = false;
    const following = this.followingItem;
    if (following && (current.isCompleted || this.isNonLinear)) await this.changeSelectedItem(following);
  }

  /** Goes to the step at an index from 0, if the user may reach it. */
  @Method()
  async goToItem(index: number): Promise<void> {
    const step = this.items[index];
    if (step?.isActive) await this.changeSelectedItem(step);
  }

  /** Resets every step after the index, and opens the step at the index again. */
  @Method()
  async resetSucceedingSteps(index: number): Promise<void> {
    const step = this.items[index];
    if (!step) return;
    const later = this.items.slice(index + 1).reverse();
    await Promise.all([...later.map(item => item.resetItem()), step.incompleteItem()]);
  }

  /** Starts over from the first step. */
  @Method()
  async resetItems(): Promise<void> {
    // Hidden sub-steps too, or they would come back completed or selected.
    for (const item of stepsIn(this.host)) await item.resetItem();
    this.setFirstItem();
  }

  /** Whether all steps are completed. */
  @Method()
  async isCompleted(): Promise<boolean> {
    return this.items.length > 0 && this.items.every(item => item.isCompleted);
  }

  @Method()
  async getCurrentStep(): Promise<string | undefined> {
    return this.currentItem?.step;
  }

  @Method()
  async getCurrentItem(): Promise<HTMLZuvProcessItemElement | undefined> {
    return this.currentItem;
  }

  /** Whether the user may reach the current step. */
  @Method()
  async isActive(): Promise<boolean> {
    return this.currentItem?.isActive ?? false;
  }

  /** A step that isn't completed is always active, whatever `active` says. */
  @Method()
  async setItemState(
    index: number,
    active: boolean,
    inProgress: boolean | Promise<boolean>,
    completed: boolean | Promise<boolean>,
  ): Promise<void> {
    const step = this.items[index];
    if (!step) return;
    step.isActive = active;
    if (await inProgress) await step.setItemInProgress();
    await ((await completed) ? step.completeItem() : step.incompleteItem());
  }

  @Watch('isNonLinear')
  @Listen('zuvProcessItemLoaded')
  protected handleItemLoad() {
    if (!this.isLoaded) return;
    this.getProcessItems();
    this.setFinalItem();
    this.passOverOpenContents();
    if (!this.currentItem || !this.host.contains(this.currentItem)) this.setFirstItem();
  }

  @Listen('zuvProcessOpened', { target: 'window' })
  protected handleProcessOpened() {
    if (!isHidden(this.host) && this.host.closest('.process-container')) this.currentItem?.focus();
  }

  @Listen('zuvProcessItemClicked')
  protected handleClick({ target }: CustomEvent<void>) {
    void this.changeSelectedItem(target as Step);
  }

  @Listen('zuvExpansionContentWillTrigger')
  protected handleExpansionContentWillTrigger({ target, detail }: CustomEvent<{ open: boolean }>) {
    const step = (target as Element).previousElementSibling;
    if (!this.isNonLinear && !detail.open && isStep(step)) step.isFinal = false;
  }

  @Listen('zuvExpansionContentWasTriggered')
  protected handleExpansionContentWasTriggered({ target, detail }: CustomEvent<{ open: boolean }>) {
    const { previousElementSibling: step, nextElementSibling: after } = target as Element;
    this.passOverOpenContents();
    if (this.isNonLinear || detail.open || !isStep(step)) return;
    if (step === this.currentFinalItem && step.isActive) void step.completeItem();
    if (step === this.currentFinalItem || !isStep(after)) step.isFinal = true;
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const { keyCode } = event;
    const focusedEl = (event.target as Element).closest('zuv-process-item');
    if (!focusedEl || ![KeyCode.UP, KeyCode.DOWN, KeyCode.ENTER, KeyCode.SPACE].includes(keyCode)) return;
    event.preventDefault();
    if (keyCode === KeyCode.UP || keyCode === KeyCode.DOWN)
      this.findNeighbour(focusedEl, keyCode === KeyCode.UP)?.focus();
    else focusedEl.click();
  }

  /** Also works if the current step isn't counted: sub-steps are hidden when the menu around them closes. */
  private get followingItem(): Step | undefined {
    const steps = stepsIn(this.host);
    const index = steps.indexOf(this.currentItem!);
    return index < 0 ? undefined : steps.slice(index + 1).find(step => this.items.includes(step));
  }

  private getProcessItems() {
    for (const step of stepsIn(this.host)) {
      step.isNonLinear = this.isNonLinear;
      if (this.isNonLinear) step.isActive = true;
    }
    this.items = countedSteps(this.host, this.isNonLinear);
    const farthest = this.items.filter(item => item.isActive).at(-1);
    if (farthest) farthest.farthest = true;
  }

  /** Includes hidden sub-steps, which need their lines when they are shown. */
  private setFinalItem() {
    for (const step of stepsIn(this.host)) {
      const content = step.nextElementSibling;
      const leadsToSubSteps = isExpansion(content) && this.items.some(item => content.contains(item));
      step.isFinal = endsItsRun(step) && (this.isNonLinear || !leadsToSubSteps);
    }
    this.currentFinalItem = this.items.at(-1);
  }

  /** With any ARIA attribute, an open content would separate the tab list from its tabs for screen readers. */
  private passOverOpenContents() {
    for (const content of this.host.querySelectorAll('zuv-expansion-content[aria-hidden="false"]'))
      content.removeAttribute('aria-hidden');
  }

  /** The step that the page has selected, else the first. */
  private setFirstItem() {
    const first = this.items.find(item => item.isSelected) ?? this.items[0];
    this.currentItem = first;
    if (!first) return;
    first.isActive = true;
    if (!first.isSelected) void first.selectItem();
    for (const item of this.items) item.farthest = false;
    this.getProcessItems();
  }

  private async changeSelectedItem(target: Step) {
    // `selectItem` toggles: call it only for steps whose state must change.
    const left = this.currentItem === target ? undefined : this.currentItem;
    await Promise.all([left?.isSelected && left.selectItem(), target.isSelected || target.selectItem()]);
    this.currentItem = target;
    this.zuvProcessItemSelected.emit({ step: target.step });
  }

  private findNeighbour(from: Element, isBack: boolean): Step | undefined {
    const shown = stepsIn(this.host).filter(step => !isHidden(step));
    const candidate = isBack ? from.previousElementSibling : from.nextElementSibling;
    if (isExpansion(candidate)) {
      return (
        shown.filter(step => candidate.contains(step)).at(isBack ? -1 : 0) ?? this.findNeighbour(candidate, isBack)
      );
    }
    if (candidate) return isStep(candidate) && !isHidden(candidate) ? candidate : shown[0];
    const around = expansionAround(from);
    if (!around) return shown.at(isBack ? -1 : 0);
    return !isBack && isStep(from) && from.isFinal ? undefined : this.findNeighbour(around, isBack);
  }

  render() {
    return (
      <Host role="tablist" aria-orientation="vertical" class={{ 'zuv-has-divider': this.hasDivider }}>
        <div class="zuv-process-container">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
