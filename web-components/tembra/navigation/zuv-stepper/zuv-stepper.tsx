import { Component, Element, Host, Listen, Method, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/**
 * Leads through the `zuv-step` elements inside it, also those that other components wrap, and sets their states.
 * It starts at the step that `isSelected`, else at the first. The user can go back to any step reached so far.
 */
@Component({ tag: 'zuv-stepper', styleUrl: 'zuv-stepper.scss', scoped: true })
export class ZuvStepper {
  private steps: HTMLZuvStepElement[] = [];
  private current?: HTMLZuvStepElement;
  /** False until the stepper leaves its first step: until then, a step added later may still become the first. */
  private hasMoved = false;
  private completed = new WeakSet<HTMLElement>();
  private reached = new WeakSet<HTMLElement>();
  private readonly pageChanges = new MutationObserver(() => this.registerSteps());

  @Element() private host!: HTMLElement;

  connectedCallback() {
    this.pageChanges.observe(this.host, { childList: true, subtree: true });
  }

  disconnectedCallback() {
    this.pageChanges.disconnect();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Method()
  async getCurrentStep(): Promise<HTMLZuvStepElement | undefined> {
    return this.current;
  }

  /** The steps that the user can go to. */
  @Method()
  async getActiveSteps(): Promise<HTMLZuvStepElement[]> {
    return this.steps.filter(step => step.isActive);
  }

  /** Goes back to the first step and marks no step as completed. */
  @Method()
  async clear(): Promise<void> {
    this.completed = new WeakSet();
    this.reached = new WeakSet();
    this.goTo(0);
  }

  @Method()
  async next(): Promise<void> {
    if (this.current) this.completed.add(this.current);
    this.goTo(Math.min(this.position + 1, this.steps.length - 1));
  }

  @Method()
  async prev(): Promise<void> {
    this.goTo(this.position - 1);
  }

  /** Goes to the step of that number, counted from 1; those before it count as completed. */
  @Method()
  async setStep(step: number): Promise<void> {
    this.registerSteps();
    this.goTo(step - 1);
  }

  @Listen('zuvStepLoaded')
  protected registerSteps() {
    const found = Array.from(this.host.querySelectorAll('zuv-step')).filter(step => this.owns(step));
    // A step's title is rendered after the step has loaded.
    for (const step of found) step.ariaLabel = step.querySelector('.header-content')?.textContent?.trim() ?? null;
    if (found.length === this.steps.length && found.every((step, index) => step === this.steps[index])) return;
    const { position, current } = this;
    this.steps = found;
    if (!this.hasMoved) this.current = found.find(step => step.isSelected && step !== current) ?? found[0];
    else if (this.position < 0) this.current = found[Math.min(Math.max(position, 0), found.length - 1)];
    this.hasMoved ||= this.position > 0;
    this.showState(false);
  }

  @Listen('zuvStepClicked')
  protected chooseStep({ target }: CustomEvent<void>) {
    const step = target as HTMLZuvStepElement;
    if (step.isActive) this.goTo(this.steps.indexOf(step));
  }

  @Listen('zuvStepperNext')
  @Listen('zuvStepperPrev')
  protected followButton({ type, target }: CustomEvent<void>) {
    if (this.owns(target as HTMLElement)) void (type === 'zuvStepperNext' ? this.next() : this.prev());
  }

  private owns(element: HTMLElement) {
    return element.closest('zuv-stepper') === this.host;
  }

  private get position() {
    return this.current ? this.steps.indexOf(this.current) : -1;
  }

  private goTo(position: number) {
    const step = this.steps[position];
    if (!step) return;
    // The body that closes would take the focus with it.
    if (step !== this.current && this.current?.matches(':focus-within')) step.focus({ preventScroll: true });
    this.current = step;
    this.hasMoved = true;
    this.showState(true);
  }

  private showState(animate: boolean) {
    const { steps, position, current } = this;
    if (current && this.hasMoved) this.reached.add(current);
    const farthest = Math.max(position, ...steps.map((step, index) => (this.reached.has(step) ? index : -1)));
    steps.forEach((step, index) => {
      const isCurrent = index === position;
      if (step.open !== isCurrent || (isCurrent && !animate)) void step.triggerContent(isCurrent, animate);
      Object.assign(step, {
        step: index + 1,
        isActive: index <= farthest,
        isSelected: isCurrent,
        isCompleted: index < farthest || this.completed.has(step),
        isFinal: index === steps.length - 1,
        farthest: index === farthest,
        open: isCurrent,
        tabbable: isCurrent,
        role: 'listitem',
        ariaCurrent: isCurrent ? 'step' : null,
      });
    });
  }

  render() {
    return <Host role="list"></Host>;
  }
}
