import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';

/** How long buttons that appear by themselves ignore presses, in ms: the user may still be tapping. */
const JUST_APPEARED = 300;

/**
 * Goes on the element around buttons that decide something, such as "Approve" or "Clock in". The answer to a press may
 * put another button in the place of the pressed one, often the opposite one. So for a moment after it, the buttons
 * ignore presses. If they have changed, the focus moves from the button to the group, which is named after them.
 */
@Directive({ selector: '[plaDecisions]', host: { 'data-decisions': '', role: 'group', tabindex: '-1' } })
export class DecisionsDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private names = '';
  /** Whether the answer to a press hasn't come yet. */
  private isPressed = false;
  private pause?: ReturnType<typeof setTimeout>;

  /** How long the buttons ignore presses after an answer, in ms. */
  readonly plaDecisions = input(600, { transform: (duration: number | '') => duration || 600 });

  constructor() {
    const changes = new MutationObserver(() => this.followButtons());
    changes.observe(this.host, {
      attributeFilter: ['aria-busy'],
      characterData: true,
      childList: true,
      subtree: true,
    });
    inject(DestroyRef).onDestroy(() => changes.disconnect());
    this.host.addEventListener('zuvMenuTrigger', () => {
      this.isPressed = true;
      this.ignorePresses(this.plaDecisions());
    });
    const stopKey = (event: KeyboardEvent) => {
      if (!this.pause || !['Enter', ' '].includes(event.key)) return;
      event.preventDefault();
      event.stopPropagation();
    };
    this.host.addEventListener('keydown', stopKey, true);
  }

  private isBusy(): boolean {
    return !!this.host.querySelector('zuv-button[aria-busy=true]');
  }

  private followButtons(): void {
    if (this.isBusy()) return;
    const buttons = [...this.host.querySelectorAll('zuv-button')];
    const names = buttons.map(button => button.textContent.trim()).join(', ');
    const haveChanged = names !== this.names;
    if (this.isPressed || haveChanged) this.ignorePresses(this.names ? this.plaDecisions() : JUST_APPEARED);
    this.isPressed = false;
    if (haveChanged && this.names) this.host.ariaLabel = names;
    // Not from a field, in which the user may be typing.
    if (haveChanged && this.host.querySelector('zuv-button:focus-within')) this.host.focus({ preventScroll: true });
    this.names = names;
  }

  private ignorePresses(duration: number): void {
    clearTimeout(this.pause);
    // Not `inert`, which would take the focus away.
    this.host.style.pointerEvents = 'none';
    this.pause = setTimeout(() => {
      this.pause = undefined;
      this.host.style.pointerEvents = '';
      // A press without an answer, such as "Next", is over.
      this.isPressed &&= this.isBusy();
    }, duration);
  }
}
